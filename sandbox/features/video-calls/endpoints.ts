import { outsidePage } from '../../http/outside-page';
import { findByIdOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { peopleOf } from '../../platform/people';
import { videoCallsOf, startVideoCall } from './records';

export function registerVideoCallEndpoints({ api, site }: Routers): void {
  api.post('/peoples/:id/invite-to-call/', (c) => {
    const { event } = c.var;
    const caller = requirePerson(c);
    const callee = findByIdOr404(peopleOf(event), c.req.param('id'));
    const isBlocked = videoCallsOf(event).some(
      (call) => call.state === 'blocked' && call.caller === caller && call.callee === callee,
    );
    if (isBlocked || !callee.accepts_video_calls) throwHttpError(400, 'This person cannot be called.');
    return c.json(startVideoCall(event, caller, callee));
  });

  api.post('/video-calls/:id/accept/', (c) => {
    const call = findByIdOr404(videoCallsOf(c.var.event), c.req.param('id'));
    if (call.callee !== requirePerson(c)) throwHttpError(404, 'Not found.');
    if (call.state !== 'ringing') throwHttpError(400, 'The call has ended.');
    call.state = 'accepted';
    c.var.event.publishTo(call.caller, 'video_call_accepted');
    return c.json({});
  });

  api.post('/video-calls/:id/decline/', async (c) => {
    const { event } = c.var;
    const person = requirePerson(c);
    const call = findByIdOr404(videoCallsOf(event), c.req.param('id'));
    const parties = [call.caller, call.callee];
    if (!parties.includes(person)) throwHttpError(404, 'Not found.');
    const { block_user } = await readBody(c, { block_user: 'boolean?' });
    call.state = block_user && person === call.callee ? 'blocked' : 'declined';
    const { id, first_name, last_name } = person;
    for (const party of parties) {
      event.publishTo(party, 'video_call_declined', { cancelled_by: id, first_name, last_name });
    }
    return c.json({});
  });

  site.get('/outside/call/:id/', (c) => c.html(outsidePage('Video call', '<p>You have joined the call.</p>')));
}

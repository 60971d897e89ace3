import type { LiveStreamModuleSettings } from '@features/media/live-stream/data/live-stream.model';
import { byId, refuse, requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { MODULE_IDS } from '../../platform/module-ids';
import { playbackTokens } from '../videos/records';
import { liveStreamsOf } from './records';

export function liveStreamEndpoints({ api }: Routers): void {
  api.get('/live-streams/', (c) => c.json(liveStreamsOf(c.var.event)));
  api.get('/live-streams/:id/', (c) => c.json(byId(liveStreamsOf(c.var.event), c.req.param('id'))));

  api.get('/live-streams/:id/get-playback-tokens/', (c) => {
    const { id, agenda_session } = byId(liveStreamsOf(c.var.event), c.req.param('id'));
    // A session's stream is as public as the session.
    if (!agenda_session) requireLogin(c);
    return c.json(playbackTokens(`stream-${id}`));
  });

  api.get('/modules/:module/livestream/', (c) => {
    if (c.req.param('module') !== String(MODULE_IDS.liveStreams)) refuse(404, 'Not found.');
    const streams = liveStreamsOf(c.var.event).map(({ id }) => id);
    return c.json({ module: MODULE_IDS.liveStreams, streams } satisfies LiveStreamModuleSettings);
  });
}

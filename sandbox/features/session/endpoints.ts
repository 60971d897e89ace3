import type { NowNextResponse } from '@features/session/now-next/data/now-next.model';
import { valueOr404, requirePerson } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { filterByStartRange } from '../agenda/endpoints';
import { asScheduledItem, scheduleOf, sessionsOf } from '../agenda/records';

export function registerSessionEndpoints({ api }: Routers): void {
  api.get('/modules/:module/agenda/sessions/whats-next/', (c) => {
    const { event, login } = c.var;
    const ownSchedule = login ? scheduleOf(event, login.person) : [];
    const otherSessions = sessionsOf(event).filter(({ id }) => !login?.person.personal_agenda.includes(id));
    return c.json({
      scheduled_items: filterByStartRange(c, ownSchedule),
      sessions: filterByStartRange(c, otherSessions).map(asScheduledItem),
    } satisfies NowNextResponse);
  });

  api.post('/video-calls/:id/join/', (c) => {
    const { event, platform } = c.var;
    const person = requirePerson(c);
    const session = valueOr404(sessionsOf(event).find(({ video_call }) => String(video_call) === c.req.param('id')));
    return c.json({ video_call_link: `${platform.meetingOrigin}/outside/call/${session.id}/?person=${person.id}` });
  });
}

import type { Routers } from '../../http/routers';
import { meetingConfigOf } from './records';

export function registerMeetingConfigEndpoints({ api }: Routers): void {
  api.get('/mbookings/integration/', (c) => c.json(meetingConfigOf(c.var.event)));
}

import type { Routers } from '../../http/routers';
import { meetingConfigOf } from './records';

export function meetingConfigEndpoints({ api }: Routers): void {
  api.get('/mbookings/integration/', (c) => c.json(meetingConfigOf(c.var.event)));
}

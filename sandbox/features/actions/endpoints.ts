import type { Routers } from '../../http/routers';
import { actionsOf, observersOf } from './records';

export function registerActionEndpoints({ api }: Routers): void {
  api.get('/actions/', (c) => c.json(actionsOf(c.var.event)));
  api.get('/observers/', (c) => c.json(observersOf(c.var.event)));
}

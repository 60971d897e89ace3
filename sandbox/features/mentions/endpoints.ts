import { filterBySearchTerm, tablePage } from '../../http/paging';
import { requireLogin } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { inlinePerson, peopleOf } from '../../platform/people';

export function registerMentionEndpoints({ api }: Routers): void {
  api.get('/peoples/autocomplete/', (c) => {
    requireLogin(c);
    const people = filterBySearchTerm(peopleOf(c.var.event), c.req.query('search'), (person) => [
      person.first_name,
      person.last_name,
    ]);
    return c.json(tablePage(c, people.map(inlinePerson)));
  });
}

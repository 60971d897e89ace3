import { filterBySearchTerm, tablePage } from '../../http/paging';
import { findByIdOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';
import { inlinePerson, peopleOf, type SandboxPerson } from '../../platform/people';
import { companiesOf } from '../companies/records';
import { bookableRow, expandedPerson, peopleModulesOf, publicPerson, sessionsOfPerson } from './records';

const names = new Intl.Collator('en');

function findPeople(people: SandboxPerson[], term: string | undefined): SandboxPerson[] {
  return filterBySearchTerm(people, term, (person) => [
    person.first_name,
    person.last_name,
    person.job_title,
    person.company,
  ]).sort((a, b) => names.compare(a.last_name, b.last_name) || names.compare(a.first_name, b.first_name));
}

export function registerPeopleEndpoints({ api }: Routers): void {
  api.get('/modules/:id/people/', (c) => {
    const { group, ...settings } = findByIdOr404(peopleModulesOf(c.var.event), c.req.param('id'));
    return c.json(settings);
  });

  api.get('/modules/:id/people/peoples/table/', (c) => {
    const { group } = findByIdOr404(peopleModulesOf(c.var.event), c.req.param('id'));
    const listed = peopleOf(c.var.event).filter(
      (person) => person.show_in_people_modules && person.peoplegroups.includes(group),
    );
    return c.json(tablePage(c, findPeople(listed, c.req.query('search')).map(inlinePerson)));
  });

  api.get('/peoples/uncached-table/', (c) => {
    const { search: term, meeting_booking_allowed, reps_for_company_id } = c.req.query();
    const company = reps_for_company_id ? findByIdOr404(companiesOf(c.var.event), reps_for_company_id) : undefined;
    const people = peopleOf(c.var.event)
      .filter((person) => meeting_booking_allowed !== 'true' || person.meeting_booking_allowed)
      .filter(({ id }) => !company || company.representatives.includes(id));
    return c.json(tablePage(c, findPeople(people, term).map(bookableRow)));
  });

  api.get('/peoples/:id{[0-9]+}/', (c) => {
    const person = findByIdOr404(peopleOf(c.var.event), c.req.param('id'));
    return c.json(c.req.query('expand') ? expandedPerson(c.var.event, person) : publicPerson(person));
  });

  api.get('/peoples/:id/sessions/', (c) =>
    c.json(sessionsOfPerson(c.var.event, findByIdOr404(peopleOf(c.var.event), c.req.param('id')))),
  );
}

import type { PeopleVisibility } from '@core/people/people-visibility.model';
import type { Routers } from '../../http/routers';
import { eventState } from '../../platform/event';

export const peopleVisibilityOf = eventState((): Required<PeopleVisibility> => ({
  picture: true,
  app_picture: true,
  title: true,
  first_name: true,
  last_name: true,
  pronouns: true,
  job_title: true,
  company: true,
  about: true,
  website: true,
  phone: true,
  address: true,
  location: true,
  badge: true,
}));

export function registerPeopleVisibilityEndpoints({ api }: Routers): void {
  api.get('/peoplevisibility/', (c) => c.json(peopleVisibilityOf(c.var.event)));
}

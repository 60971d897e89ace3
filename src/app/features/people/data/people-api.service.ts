import { inject, Service } from '@angular/core';
import { ApiClient, type ApiQuery } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import type { TablePage } from '@core/api/http/api.model';
import type { IncomingCall } from '@core/api/models/realtime.model';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { map } from 'rxjs';
import type { PersonSessions } from './person-sessions.model';
import type {
  BookablePersonListItem,
  PeopleModuleSettings,
  Person,
  PersonListItem,
  PublicBusinessCard,
  UnexpandedPerson,
} from './person.model';

const PEOPLE_API_PATHS = {
  sessions: (personId: number) => apiPath`/peoples/${personId}/sessions/`,
  businessCard: (personId: number) => apiPath`/peoples/${personId}/business-card-public/`,
  inviteToCall: (personId: number) => apiPath`/peoples/${personId}/invite-to-call/`,
  moduleTable: (moduleId: number) => apiPath`/modules/${moduleId}/people/peoples/table/`,
  uncachedTable: apiPath`/peoples/uncached-table/`,
  autocomplete: apiPath`/peoples/autocomplete/`,
};

const LIST_FIELDS: (keyof PersonListItem)[] = [
  'last_name',
  'company',
  'title',
  'device_ids',
  'id',
  'job_title',
  'app_picture',
  'first_name',
  'pronouns',
];

interface Paging {
  /** Counted from 1. */
  page?: number;
  limit?: number;
  search?: string;
}

@Service()
export class PeopleApiService {
  private readonly api = inject(ApiClient);

  getPerson(appName: string, personId: number) {
    return this.api.get<UnexpandedPerson>(appName, API_URLS.person(personId));
  }

  getExpandedPerson(appName: string, personId: number) {
    return this.api.get<Person>(appName, API_URLS.person(personId), { expand: '~all' });
  }

  getPeopleSessions(appName: string, personId: number) {
    return this.api
      .getIfAllowed<PersonSessions>(appName, PEOPLE_API_PATHS.sessions(personId))
      .pipe(map((sessions) => sessions ?? { sessions: [], session_participation: [] }));
  }

  getPersonPublicBusinessCard(appName: string, personId: number) {
    return this.api.get<PublicBusinessCard>(appName, PEOPLE_API_PATHS.businessCard(personId));
  }

  inviteToCall(appName: string, personId: number) {
    return this.api.post<IncomingCall>(appName, PEOPLE_API_PATHS.inviteToCall(personId));
  }

  getVisibility(appName: string) {
    return this.api.get<PeopleVisibility>(appName, API_URLS.peopleVisibility);
  }

  getPeopleModule(appName: string, moduleId: number) {
    return this.api.get<PeopleModuleSettings>(appName, API_URLS.peopleModule(moduleId));
  }

  /** Here, `page` starts at 0. In the two methods below, it starts at 1. */
  getPaginatedPeople(appName: string, moduleId: number, search: string | undefined, page: number, limit: number) {
    const query = { search, offset: page * limit, limit, fields: LIST_FIELDS };
    return this.api.get<TablePage<PersonListItem>>(appName, PEOPLE_API_PATHS.moduleTable(moduleId), query);
  }

  getUncachedPaginatedPeople(appName: string, { page = 1, limit = 10, search = '' }: Paging, extra: ApiQuery = {}) {
    const query = { search, offset: (page - 1) * limit, limit, ...extra };
    return this.api.get<TablePage<BookablePersonListItem>>(appName, PEOPLE_API_PATHS.uncachedTable, query);
  }

  getAutocompletePaginatedPeople(appName: string, paging: Paging) {
    return this.api.get<TablePage<PersonListItem>>(appName, PEOPLE_API_PATHS.autocomplete, { ...paging });
  }
}

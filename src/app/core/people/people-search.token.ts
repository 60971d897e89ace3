import { InjectionToken } from '@angular/core';
import type { TablePage } from '@core/api/http/api.model';
import type { Observable } from 'rxjs';
import type { PersonInline } from './person-inline.model';

type PeopleSearch = (
  appName: string,
  query: { page: number; search: string; limit: number },
) => Observable<TablePage<PersonInline>>;

/** Finds people by name for the mention picker. Supplied by the people feature. */
export const PEOPLE_SEARCH = new InjectionToken<PeopleSearch>('PEOPLE_SEARCH');

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import type { BadgeContact, BadgeDesign } from './badge.model';

export const UserBadgeContactsOrderEnum = {
  MostRecent: '-contact_record__created',
  Alphabetical: 'first_name,last_name',
} as const;
export type BadgeContactsOrder = (typeof UserBadgeContactsOrderEnum)[keyof typeof UserBadgeContactsOrderEnum];

@Service()
export class BadgeApiService {
  private readonly api = inject(ApiClient);

  getBadge(appName: string) {
    return this.api.get<BadgeDesign>(appName, apiPath`/my-badge/`);
  }

  getContacts(appName: string, query: { search: string; offset: number; limit: number; ordering: BadgeContactsOrder }) {
    return this.api.get<TablePage<BadgeContact>>(appName, apiPath`/my-contacts/`, query);
  }

  addContact(appName: string, personId: number) {
    return this.api.post<BadgeContact>(appName, apiPath`/my-contacts/`, { person_id: personId });
  }

  deleteContact(appName: string, personId: number) {
    return this.api.delete(appName, apiPath`/my-contacts/${personId}/`);
  }

  scanBadge(appName: string, code: string) {
    return this.api.get<BadgeContact>(appName, apiPath`/badge-scanned/`, { badge_code: code });
  }
}

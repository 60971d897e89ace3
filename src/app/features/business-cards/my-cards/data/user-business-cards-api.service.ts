import { inject, Service } from '@angular/core';
import { ApiClient, type ApiQuery } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import { fullName } from '@core/people/full-name';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import { map } from 'rxjs';
import type { BusinessCardRequest, BusinessCardSettings } from '../../data/business-card.model';
import { BUSINESS_CARD_PATHS } from '../../data/business-cards-api.service';
import { PAGE_SIZE } from '../../data/offset-list';

export const BusinessCardContactsOrderingEnum = { MostRecent: '', Alphabetical: 'submitted_by__first_name' } as const;
export type ContactsOrdering = (typeof BusinessCardContactsOrderingEnum)[keyof typeof BusinessCardContactsOrderingEnum];

interface Page {
  offset: number;
  limit: number;
}

/** A business card exchange with a deleted person. */
interface DeletedPersonCard {
  card: { profile: null } | null;
}

const hasProfile = (row: BusinessCardRequest | DeletedPersonCard): row is BusinessCardRequest => !!row.card?.profile;

const REQUESTS = apiPath`/me/business-cards/requests/`;
const exchangePath = (id: number) => apiPath`/me/business-cards/requests/${id}/`;

@Service()
export class UserBusinessCardsApiService {
  private readonly api = inject(ApiClient);

  saveMyCard(appName: string, design: BusinessCardDesign) {
    return this.api.patch<BusinessCardDesign>(appName, BUSINESS_CARD_PATHS.myCard, design);
  }

  getRequests(appName: string, page: Page) {
    return this.getExchanges(appName, { ...page, state: 'submitted' });
  }

  getContacts(
    appName: string,
    { search, ordering, ...page }: Page & { search: string | null; ordering: ContactsOrdering },
  ) {
    return this.getExchanges(appName, { ...page, search: search ?? '', state_in: 'accepted,returned', ordering });
  }

  /** Reloads a contact by searching for the person's name, because the server can't return a single contact. */
  findContact(appName: string, contact: BusinessCardRequest) {
    const search = fullName(contact.card.profile);
    const ordering = BusinessCardContactsOrderingEnum.MostRecent;
    return this.getContacts(appName, { offset: 0, limit: PAGE_SIZE, search, ordering }).pipe(
      map(({ results }) => results.find(({ id }) => id === contact.id)),
    );
  }

  acceptRequest(appName: string, id: number) {
    return this.api.post<BusinessCardRequest>(appName, apiPath`/me/business-cards/requests/${id}/accept/`);
  }

  declineRequest(appName: string, id: number) {
    return this.api.post(appName, apiPath`/me/business-cards/requests/${id}/decline/`);
  }

  /** Adds the owner of the scanned card to the contacts. */
  processScan(appName: string, code: string) {
    return this.api.getWithSideEffects<BusinessCardRequest>(appName, apiPath`/business-cards/scan/`, { code });
  }

  deleteContact(appName: string, id: number) {
    return this.api.delete(appName, exchangePath(id));
  }

  getAppDesign(appName: string) {
    return this.api.get<BusinessCardDesign>(appName, BUSINESS_CARD_PATHS.design);
  }

  getAppSettings(appName: string) {
    return this.api.get<BusinessCardSettings>(appName, BUSINESS_CARD_PATHS.settings);
  }

  downloadAllContacts(appName: string) {
    return this.api.getFile(appName, apiPath`/me/business-cards/download/`);
  }

  downloadContact(appName: string, id: number) {
    return this.api.getFile(appName, apiPath`/me/business-cards/download/${id}/`);
  }

  updateContact(appName: string, id: number, changes: Pick<BusinessCardRequest, 'notes'>) {
    return this.api.patch<BusinessCardRequest>(appName, exchangePath(id), changes);
  }

  private getExchanges(appName: string, query: ApiQuery) {
    return this.api
      .get<TablePage<BusinessCardRequest | DeletedPersonCard>>(appName, REQUESTS, query)
      .pipe(map((page) => ({ ...page, results: page.results.filter(hasProfile) })));
  }
}

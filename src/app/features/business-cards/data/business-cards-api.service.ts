import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { SocialInfo } from '@core/api/models/social-info.model';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';

export const BUSINESS_CARD_PATHS = {
  myCard: apiPath`/me/my-card/`,
  mySocialInfo: apiPath`/social-info/`,
  exchange: (personId: number) => apiPath`/peoples/${personId}/exchange-cards/`,
  settings: apiPath`/business-cards/settings/`,
  design: apiPath`/business-cards/`,
};

@Service()
export class BusinessCardsApiService {
  private readonly api = inject(ApiClient);

  getMyCardDesign(appName: string) {
    return this.api.get<BusinessCardDesign>(appName, BUSINESS_CARD_PATHS.myCard);
  }

  getSocialInfo(appName: string) {
    return this.api.get<SocialInfo[]>(appName, BUSINESS_CARD_PATHS.mySocialInfo);
  }

  exchangeBusinessCards(appName: string, personId: number, body: { message: string; is_company?: boolean }) {
    return this.api.post(appName, BUSINESS_CARD_PATHS.exchange(personId), body);
  }
}

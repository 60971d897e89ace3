import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import type { CustomValue } from '@core/api/models/custom-field.model';
import type { SocialInfo } from '@core/api/models/social-info.model';

@Service()
export class UserProfileApiService {
  private readonly api = inject(ApiClient);

  /** The response may contain other people's links too. */
  getSocialInfo(app: string) {
    return this.api.get<SocialInfo[]>(app, API_URLS.socialMediaLinks);
  }

  createOrUpdateSocialInfo(app: string, info: SocialInfo) {
    return info.uuid
      ? this.api.patch<SocialInfo>(app, apiPath`/social-info/${info.uuid}/`, info)
      : this.api.post<SocialInfo>(app, API_URLS.socialMediaLinks, info);
  }

  deleteSocialInfo(app: string, info: SocialInfo) {
    return this.api.delete(app, apiPath`/social-info/${info.uuid ?? ''}/`);
  }

  createOrUpdateCustomValue(app: string, value: CustomValue) {
    return value.uuid
      ? this.api.patch<CustomValue>(app, apiPath`/custom-values/${value.uuid}/`, value)
      : this.api.post<CustomValue>(app, API_URLS.customValues, value);
  }
}

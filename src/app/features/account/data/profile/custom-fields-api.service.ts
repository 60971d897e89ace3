import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { API_URLS } from '@core/api/http/api-urls';
import type { CustomField, CustomFieldGroup, CustomValue } from '@core/api/models/custom-field.model';

@Service()
export class CustomFieldsApiService {
  private readonly api = inject(ApiClient);

  getCustomFields(app: string, params: { field_type: string }) {
    return this.api.get<CustomField[]>(app, API_URLS.customFields, params);
  }

  /** The response may contain other people's values too. */
  getCustomFieldValues(app: string, params: { content_type: string }) {
    return this.api.get<CustomValue[]>(app, API_URLS.customValues, params);
  }

  getCustomFieldGroups(app: string, params: { field_type: string }) {
    return this.api.get<CustomFieldGroup[]>(app, API_URLS.customFieldGroups, params);
  }
}

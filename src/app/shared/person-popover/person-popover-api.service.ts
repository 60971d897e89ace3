import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { API_URLS } from '@core/api/http/api-urls';
import type { PersonInline } from '@core/people/person-inline.model';
import type { Observable } from 'rxjs';

const FIELDS = ['first_name', 'last_name', 'job_title', 'company', 'app_picture'] as const;

export type MinimalPerson = Partial<Pick<PersonInline, (typeof FIELDS)[number]>>;

@Service()
export class PersonPopoverApiService {
  private readonly api = inject(ApiClient);

  getMinimalPerson(appName: string, personId: number): Observable<MinimalPerson> {
    return this.api.get(appName, API_URLS.person(personId), { fields: FIELDS });
  }
}

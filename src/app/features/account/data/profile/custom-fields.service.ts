import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { forkJoin, map, type Observable } from 'rxjs';
import { CustomFieldsApiService } from './custom-fields-api.service';
import { buildDisplayedFields, type DisplayedEntry, type CustomFieldsQuery } from './displayed-fields';

@Service()
export class CustomFieldsService {
  private readonly api = inject(CustomFieldsApiService);
  private readonly appName = injectAppName();

  getById(query: CustomFieldsQuery): Observable<DisplayedEntry[]> {
    const app = this.appName();
    return forkJoin({
      fields: this.api.getCustomFields(app, { field_type: query.type }),
      values: this.api.getCustomFieldValues(app, { content_type: query.type }),
      groups: this.api.getCustomFieldGroups(app, { field_type: query.type }),
    }).pipe(map((records) => buildDisplayedFields(records, query)));
  }
}

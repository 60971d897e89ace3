import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { InfoPage, InfoPageEntry } from './info-page.model';

@Service()
export class InfoPageApiService {
  private readonly api = inject(ApiClient);

  getModuleInfoPages(appName: string, moduleId: number) {
    return this.api.get<InfoPageEntry[]>(appName, apiPath`/modules/${moduleId}/infobooth/infobooths/`, {
      expand: '~all',
      fields: 'id,icon_toggle,icon_img,icon_text,title,infobooth_toggle,actions',
    });
  }

  getInfoPage(appName: string, infoPageId: number) {
    return this.api.get<InfoPage>(appName, apiPath`/booths/${infoPageId}/`, { expand: '~all' });
  }
}

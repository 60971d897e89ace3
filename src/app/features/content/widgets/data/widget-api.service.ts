import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { WidgetColumn, WidgetRow } from './widget.model';

@Service()
export class WidgetApiService {
  private readonly api = inject(ApiClient);

  getRows(appName: string) {
    return this.api.get<WidgetRow[]>(appName, apiPath`/widget-rows/`);
  }

  getColumns(appName: string) {
    return this.api.get<WidgetColumn[]>(appName, apiPath`/widget-cols/`);
  }
}

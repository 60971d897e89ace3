import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { modulePath } from '@core/api/http/module-path';
import type { Observable } from 'rxjs';
import type { HtmlModuleSettings } from './html-module.model';

@Service()
export class HtmlApiService {
  private readonly api = inject(ApiClient);

  getHtmlModule(appName: string, moduleId: number): Observable<HtmlModuleSettings> {
    return this.api.get(appName, modulePath('html', moduleId));
  }
}

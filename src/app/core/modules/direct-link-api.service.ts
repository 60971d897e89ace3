import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { AppAction } from '../actions/app-action.model';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';

interface DirectLink {
  /** The module's id, which the server may write as text. */
  id: number | string;
  actions: AppAction[];
}

@Service()
export class DirectLinkApiService {
  private readonly api = inject(ApiClient);

  getDirectLinkModule(appName: string, moduleId: number): Observable<DirectLink | undefined> {
    return this.api
      .get<DirectLink[]>(appName, apiPath`/module-types/directlink/`)
      .pipe(map((links) => links.find(({ id }) => String(id) === String(moduleId))));
  }
}

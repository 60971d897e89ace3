import { inject } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import type { ApiPath } from '@core/api/http/api-path';
import { injectAppName } from '@core/app/current-app-name';
import { tap, type Observable } from 'rxjs';

/**
 * Holds the list that was last fetched from an API path. `currentItems` returns an empty list once another event is
 * open.
 */
export class AppScopedList<Item> {
  private readonly api = inject(ApiClient);
  private readonly currentAppName = injectAppName();
  private lastFetched?: { appName: string; items: Item[] };

  constructor(private readonly path: ApiPath) {}

  fetch(appName: string): Observable<Item[]> {
    return this.api.get<Item[]>(appName, this.path).pipe(tap((items) => (this.lastFetched = { appName, items })));
  }

  currentItems(): Item[] {
    return this.lastFetched?.appName === this.currentAppName() ? this.lastFetched.items : [];
  }
}

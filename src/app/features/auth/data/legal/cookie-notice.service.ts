import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/api-client.service';
import { apiPath } from '@core/api/api-path';
import { injectAppName } from '@core/app-core/current-app-name';
import { map, type Observable } from 'rxjs';

type EnabledTags = Record<'hotjar' | 'ga' | 'gtag', boolean>;

@Service()
export class CookieNoticeService {
  private readonly api = inject(ApiClient);
  private readonly appName = injectAppName();

  /** Which kinds of tracker the organiser has added to the event. */
  getEnabledTags(): Observable<EnabledTags> {
    return this.api.get<{ tag_type: string }[]>(this.appName(), apiPath`/tracking-tags/`).pipe(
      map((tags) => new Set<string>(tags.map(({ tag_type }) => tag_type))),
      map((types) => ({ hotjar: types.has('hotjar'), ga: types.has('ga'), gtag: types.has('gtag') })),
    );
  }
}

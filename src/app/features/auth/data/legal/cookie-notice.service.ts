import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { TagManagerApiService } from '@core/tracking/tag-manager/tag-manager-api.service';
import { map, type Observable } from 'rxjs';

type EnabledTags = Record<'hotjar' | 'ga' | 'gtag', boolean>;

@Service()
export class CookieNoticeService {
  private readonly api = inject(TagManagerApiService);
  private readonly appName = injectAppName();

  /** Returns which kinds of tracker the organiser has added to the event. */
  getEnabledTags(): Observable<EnabledTags> {
    return this.api.fetchTags(this.appName()).pipe(
      map((tags) => new Set<string>(tags.map(({ tag_type }) => tag_type))),
      map((types) => ({ hotjar: types.has('hotjar'), ga: types.has('ga'), gtag: types.has('gtag') })),
    );
  }
}

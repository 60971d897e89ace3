import { inject, InjectionToken, Service, type Provider } from '@angular/core';
import { Store, type Selector } from '@ngrx/store';
import { combineLatest, distinctUntilChanged, map, of, type Observable } from 'rxjs';

type BadgeName = 'alerts' | 'chat';

const BADGE_COUNTS = new InjectionToken<{ name: BadgeName; selector: Selector<object, number> }[]>('BADGE_COUNTS');

/** Provides one of the unread counts that the toolbar and the tab title show. Add it to the root providers. */
export function provideBadgeCount(name: BadgeName, selector: Selector<object, number>): Provider {
  return { provide: BADGE_COUNTS, multi: true, useValue: { name, selector } };
}

@Service()
export class BadgeCountsService {
  private readonly counts = inject(BADGE_COUNTS, { optional: true }) ?? [];
  private readonly store = inject(Store);

  getCount(name: BadgeName): Observable<number> {
    const count = this.counts.find((count) => count.name === name);
    return count ? this.store.select(count.selector) : of(0);
  }

  getTotal(): Observable<number> {
    return combineLatest([this.getCount('alerts'), this.getCount('chat')]).pipe(
      map(([alerts, chat]) => alerts + chat),
      distinctUntilChanged(),
    );
  }
}

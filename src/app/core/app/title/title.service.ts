import { DestroyRef, inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { isOutsideEvents } from '@core/routing/path-segments';
import { deepestRouteData } from '@core/routing/route-data';
import { Store } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import { combineLatest, EMPTY, filter, map, merge, startWith, Subject, switchMap, tap, type Observable } from 'rxjs';
import { AppCoreSelectors } from '../app-core.selectors';
import { BadgeCountsService } from './badge-counts.service';
import { TITLE_SELECTORS } from './title-selectors';

/** Provides the visible page's title, and sets the browser tab's title to "(unread) page | event". */
@Service()
export class TitleService {
  private readonly badgeCounts = inject(BadgeCountsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly router = inject(Router);
  private readonly selectors = inject(TITLE_SELECTORS);
  private readonly store = inject(Store);
  private readonly title = inject(Title);
  private readonly translate = inject(TranslateService);
  private readonly ownTitles = new Subject<string>();
  private readonly visibleTitle = signal<string | undefined>(undefined);

  readonly pageTitle = this.visibleTitle.asReadonly();

  initialise(): void {
    const routeTitles = this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      startWith(null),
      tap(() => this.visibleTitle.set(undefined)),
      switchMap(() => this.followRouteTitle()),
    );
    combineLatest([
      this.badgeCounts.getTotal(),
      // Skips missing titles, so that the tab keeps the previous page's title until the new page has one.
      merge(routeTitles, this.ownTitles).pipe(
        filter(Boolean),
        tap((title) => this.visibleTitle.set(title)),
        startWith(undefined),
      ),
      this.store.select(AppCoreSelectors.selectAppSettings),
    ])
      .pipe(
        map(([unread, pageTitle, settings]) =>
          // On a page outside events, the store may still hold the last event, but the title must not name it.
          isOutsideEvents(this.router.url)
            ? this.getTitle(0, pageTitle)
            : this.getTitle(unread, pageTitle, settings?.name),
        ),
        filter(Boolean),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((title) => this.title.setTitle(title));
  }

  /** Call this on a page whose title isn't in the store. */
  setPageTitle(title: string): void {
    this.ownTitles.next(title);
  }

  getTitle(unread: number, pageTitle?: string, appName?: string): string {
    return (unread > 0 ? `(${unread}) ` : '') + [pageTitle, appName].filter(Boolean).join(' | ');
  }

  private followRouteTitle(): Observable<string | null | undefined> {
    const { title } = deepestRouteData(this.router.routerState.snapshot.root);
    if (!title) return EMPTY;
    if ('static' in title) return this.translate.stream(title.static) as Observable<string>;
    const selector = this.selectors.get(title.fromSelector);
    return selector ? this.store.select(selector) : EMPTY;
  }
}

import { inject, Injectable } from '@angular/core';
import { NavigationCancel, NavigationCancellationCode, Router } from '@angular/router';
import { isRecordedInHistory } from '@core/routing/is-recorded-in-history';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store } from '@ngrx/store';
import { debounceTime, filter, map, mergeMap, tap } from 'rxjs';
import { NavigationHistoryActions } from './navigation-history.actions';
import type { NavigationHistoryItem } from './navigation-history.model';
import { navigationHistoryFeature } from './navigation-history.reducer';

/** Navigations closer together than this count as one, so that a chain of redirects leaves one entry. */
const QUIET_PERIOD_MS = 300;

const STAY_CODES: readonly (NavigationCancellationCode | undefined)[] = [
  NavigationCancellationCode.GuardRejected,
  NavigationCancellationCode.Aborted,
];

@Injectable()
export class NavigationHistoryEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly newestEntry = inject(Store).selectSignal(navigationHistoryFeature.selectCurrentState);
  private readonly router = inject(Router);

  readonly listenToRouterEvents$ = createEffect(() =>
    this.actions$.pipe(
      ofType(routerNavigatedAction),
      debounceTime(QUIET_PERIOD_MS),
      map(() => NavigationHistoryActions.stamp()),
    ),
  );

  /**
   * Whoever navigates with `replaceUrl` replaces the page here too, or going back would only lead forward again. So
   * does a menu. A page that was not open for long enough to be recorded has no entry to give up.
   */
  readonly replace$ = createEffect(() =>
    this.actions$.pipe(
      ofType(routerNavigatedAction),
      filter(() => this.hasReplacedNewest()),
      mergeMap(() => [NavigationHistoryActions.forget(), NavigationHistoryActions.stamp()]),
    ),
  );

  /**
   * "Back" has taken the page away before it was asked whether it may be left. Its user stays by their answer, or by
   * the browser's own Back, which closes the question.
   */
  readonly stay$ = createEffect(() =>
    // The store's own record of a cancelled navigation leaves out the reason.
    this.router.events.pipe(
      filter((event) => event instanceof NavigationCancel && STAY_CODES.includes(event.code)),
      map(() => NavigationHistoryActions.stamp()),
    ),
  );

  readonly stamp$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationHistoryActions.stamp),
      filter(() => isRecordedInHistory(this.router.url)),
      map((): NavigationHistoryItem => ({ name: this.router.url, params: {}, data: {} })),
      tap(({ params }) => this.analytics.setItemsFromNavigation(params)),
      filter(({ name }) => name !== this.newestEntry()?.name),
      map((item) => NavigationHistoryActions.stampSuccess({ item })),
    ),
  );

  readonly restore$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NavigationHistoryActions.back),
        map(() => this.newestEntry()),
        filter(Boolean),
        tap(({ name }) => void this.router.navigateByUrl(name, { info: 'back' })),
      ),
    { dispatch: false },
  );

  private hasReplacedNewest(): boolean {
    const { extras, trigger, previousNavigation } = this.router.lastSuccessfulNavigation() ?? {};
    // The router marks the browser's own Back and Forward in the same way, but these replace nothing.
    if (!(extras?.replaceUrl || extras?.info === 'from menu') || trigger !== 'imperative') return false;
    return previousNavigation?.finalUrl?.toString() === this.newestEntry()?.name;
  }
}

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

/**
 * Navigations that follow each other faster than this are recorded as one, so that a chain of redirects adds only one
 * history entry.
 */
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
   * A navigation with `replaceUrl` or from a menu also replaces the newest entry in the app's own history. Otherwise,
   * the app's Back button would open the replaced page. A page that was open too briefly to be recorded has no entry to
   * replace.
   */
  readonly replaceEntry$ = createEffect(() =>
    this.actions$.pipe(
      ofType(routerNavigatedAction),
      filter(() => this.hasReplacedNewestEntry()),
      mergeMap(() => [NavigationHistoryActions.forget(), NavigationHistoryActions.stamp()]),
    ),
  );

  /**
   * The app's Back button removes the page's entry from the history, but a guard may then ask whether to leave the
   * page. If the user stays, this effect adds the entry again. Closing the guard's dialog with the browser's Back
   * button also counts as staying.
   */
  readonly restoreEntry$ = createEffect(() =>
    // Uses the router's events, because the store's action for a cancelled navigation lacks the reason.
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

  readonly openPreviousPage$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NavigationHistoryActions.back),
        map(() => this.newestEntry()),
        filter(Boolean),
        tap(({ name }) => void this.router.navigateByUrl(name, { info: 'back' })),
      ),
    { dispatch: false },
  );

  private hasReplacedNewestEntry(): boolean {
    const { extras, trigger, previousNavigation } = this.router.lastSuccessfulNavigation() ?? {};
    // The browser's Back and Forward buttons also set `replaceUrl`, but replace no page.
    if (!(extras?.replaceUrl || extras?.info === 'from menu') || trigger !== 'imperative') return false;
    return previousNavigation?.finalUrl?.toString() === this.newestEntry()?.name;
  }
}

import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store } from '@ngrx/store';
import { debounceTime, filter, map, mergeMap, tap } from 'rxjs';
import { AnalyticsService } from '../analytics/analytics.service';
import { lastNavigationWasRewrite } from '../routing/rewrite-query';
import { isRecorded } from './is-recorded';
import { NavigationHistoryActions } from './navigation-history.actions';
import type { NavigationHistoryItem } from './navigation-history.model';
import { navigationHistoryFeature } from './navigation-history.reducer';

/** Navigations closer together than this count as one, so that a chain of redirects leaves one entry. */
const QUIET_PERIOD_MS = 300;

@Injectable()
export class NavigationHistoryEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly newest = inject(Store).selectSignal(navigationHistoryFeature.selectCurrentState);
  private readonly router = inject(Router);

  readonly listenToRouterEvents$ = createEffect(() =>
    this.actions$.pipe(
      ofType(routerNavigatedAction),
      debounceTime(QUIET_PERIOD_MS),
      filter(({ payload }) => isRecorded(payload.routerState.url)),
      // A page that is just giving its place to another must not be there to go back to.
      filter(() => !this.router.currentNavigation()?.extras.replaceUrl),
      map(() => NavigationHistoryActions.stamp()),
    ),
  );

  readonly stamp$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationHistoryActions.stamp),
      map((): NavigationHistoryItem => ({ name: this.router.url, params: {}, data: {} })),
      tap(({ params }) => this.analytics.setItemsFromNavigation(params)),
      filter(({ name }) => name !== this.newest()?.name),
      mergeMap((item) => [
        ...(this.replacesNewest(item) ? [NavigationHistoryActions.forget()] : []),
        NavigationHistoryActions.stampSuccess({ item }),
      ]),
    ),
  );

  readonly restore$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NavigationHistoryActions.back),
        map(() => this.newest()),
        filter(Boolean),
        tap(({ name }) => void this.router.navigateByUrl(name)),
      ),
    { dispatch: false },
  );

  private replacesNewest({ name }: NavigationHistoryItem): boolean {
    return lastNavigationWasRewrite(this.router) && name.split('?')[0] === this.newest()?.name.split('?')[0];
  }
}

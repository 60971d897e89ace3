import { inject, Injectable } from '@angular/core';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { injectAppName } from '@core/app-core/current-app-name';
import { UrlUtilityService } from '@core/links/url-utility.service';
import { ToastService } from '@core/notifications/toast.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, exhaustMap, forkJoin, map, of, switchMap, takeUntil, tap } from 'rxjs';
import { messageOf } from './error-message';
import { PortalApiService } from './portal-api.service';
import { PortalFilterService } from './portal-filter.service';
import { PortalApiActions, PortalInfoPageActions, PortalListPageActions } from './portal.actions';

/** What the portal's two pages show. */
@Injectable()
export class PortalEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(PortalApiService);
  private readonly filters = inject(PortalFilterService);
  private readonly toasts = inject(ToastService);
  private readonly urls = inject(UrlUtilityService);
  private readonly appName = injectAppName();
  private readonly listLeft$ = this.actions$.pipe(ofType(PortalListPageActions.leavePage));

  readonly loadList$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalListPageActions.enterPage, PortalListPageActions.refreshPageData),
      switchMap(({ moduleId }) =>
        forkJoin({
          portalApps: this.api.getPortalApps(this.appName(), moduleId),
          portalModule: this.api.getPortalModule(this.appName(), moduleId),
        }).pipe(
          map((data) => PortalApiActions.getPortalListPageDataSuccess(data)),
          catchError((error: unknown) => {
            this.toasts.errorUnlessAnnounced(error);
            return of(PortalApiActions.getPortalListPageDataFailure({ error }));
          }),
          takeUntil(this.listLeft$),
        ),
      ),
    ),
  );

  readonly openFilter$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalListPageActions.openFilter),
      exhaustMap(({ filterName }) => this.filters.showFilter(filterName).pipe(takeUntil(this.listLeft$))),
      map((filterName) =>
        filterName ? PortalListPageActions.updateFilter({ filterName }) : PortalListPageActions.closeFilter(),
      ),
    ),
  );

  readonly loadInfo$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalInfoPageActions.enterPage),
      tap(({ appId }) => this.analytics.emit(this.analyticsOptions.viewPage('portal_info', appId))),
      switchMap(({ moduleId, appId }) =>
        this.api.getPortalApp(this.appName(), moduleId, appId).pipe(
          map((portalApp) => PortalApiActions.getPortalInfoPageDataSuccess({ portalApp })),
          catchError((error: unknown) => {
            this.toasts.errorUnlessAnnounced(error, messageOf(error));
            return of(PortalApiActions.getPortalInfoPageDataFailure({ error }));
          }),
          takeUntil(this.actions$.pipe(ofType(PortalInfoPageActions.leavePage))),
        ),
      ),
    ),
  );

  readonly register$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(PortalInfoPageActions.register),
        tap(({ url }) => void this.urls.open(url)),
      ),
    { dispatch: false },
  );
}

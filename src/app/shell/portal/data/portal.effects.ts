import { inject, Injectable } from '@angular/core';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { readLatest } from '@core/data/loading/read-latest';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, forkJoin, map, takeUntil } from 'rxjs';
import { messageOf } from './error-message';
import { PortalApiService } from './portal-api.service';
import { PortalFilterService } from './portal-filter.service';
import { PortalApiActions, PortalInfoPageActions, PortalListPageActions } from './portal.actions';

/** Loads the data of the portal's list page and info page. */
@Injectable()
export class PortalEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(PortalApiService);
  private readonly filters = inject(PortalFilterService);
  private readonly toasts = inject(ToastService);
  private readonly urls = inject(UrlUtilityService);
  private readonly listLeft$ = this.actions$.pipe(ofType(PortalListPageActions.leavePage));

  readonly loadList$ = createEffect(() =>
    readLatest({
      on: [PortalListPageActions.enterPage, PortalListPageActions.refreshPageData],
      until: [PortalListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, appName) =>
        forkJoin({
          portalApps: this.api.getPortalApps(appName, moduleId),
          portalModule: this.api.getPortalModule(appName, moduleId),
        }).pipe(map((data) => PortalApiActions.getPortalListPageDataSuccess(data))),
      failure: PortalApiActions.getPortalListPageDataFailure,
    }),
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
    readLatest({
      on: [PortalInfoPageActions.enterPage],
      until: [PortalInfoPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId, appId }, appName) =>
        this.api
          .getPortalApp(appName, moduleId, appId)
          .pipe(map((portalApp) => PortalApiActions.getPortalInfoPageDataSuccess({ portalApp }))),
      failure: PortalApiActions.getPortalInfoPageDataFailure,
      suppressErrorToast: true,
    }),
  );

  readonly infoPageView$ = createSideEffect([PortalInfoPageActions.enterPage], ({ appId }) =>
    this.analytics.viewPage('portal_info', appId),
  );

  readonly infoFailure$ = createSideEffect([PortalApiActions.getPortalInfoPageDataFailure], ({ error }) =>
    this.toasts.errorUnlessShown(error, messageOf(error)),
  );

  readonly register$ = createSideEffect([PortalInfoPageActions.register], ({ url }) => void this.urls.open(url));
}

import { inject, Injectable } from '@angular/core';
import { ActionHandlerService } from '@core/actions/action-handler.service';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { readLatest } from '@core/loading/read-latest';
import { InfoboothModel } from '@core/models/api-models';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map, tap } from 'rxjs';
import { InfoPageApiService } from './info-page-api.service';
import { InfoPageApiActions, InfoPageDetailsActions, InfoPageListPageActions } from './info-page.actions';
import type { InfoPageEntry } from './info-page.model';

const { InfoboothToggleEnum } = InfoboothModel;

@Injectable()
export class InfoPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly actionHandler = inject(ActionHandlerService);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(InfoPageApiService);
  private readonly routing = inject(AppRoutingFacadeService);

  readonly listPageData$ = createEffect(() =>
    readLatest({
      on: [InfoPageListPageActions.enterPage, InfoPageListPageActions.refreshPageData],
      until: [InfoPageListPageActions.leavePage],
      read: ({ moduleId }, appName) =>
        this.api
          .getModuleInfoPages(appName, moduleId)
          .pipe(map((infoPages) => InfoPageApiActions.getInfoPageListPageDataSuccess({ infoPages }))),
      failure: InfoPageApiActions.getInfoPageListPageDataFailure,
    }),
  );

  readonly detailsPageData$ = createEffect(() =>
    readLatest({
      on: [InfoPageDetailsActions.enterPage],
      until: [InfoPageDetailsActions.leavePage],
      read: ({ infoPageId }, appName) =>
        this.api
          .getInfoPage(appName, infoPageId)
          .pipe(map((infoPage) => InfoPageApiActions.getInfoPageDetailsPageDataSuccess({ infoPage }))),
      failure: InfoPageApiActions.getInfoPageDetailsPageDataFailure,
    }),
  );

  readonly detailsAnalytics$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(InfoPageDetailsActions.enterPage),
        tap(({ infoPageId }) => this.analytics.emit(this.analyticsOptions.viewPage('infobooth', infoPageId))),
      ),
    { dispatch: false },
  );

  readonly selectInfoPage$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(InfoPageListPageActions.selectInfoPage, InfoPageDetailsActions.selectInfoPage),
        tap(({ infoPage }) => {
          this.doPageAction(infoPage);
          this.analytics.emit(this.analyticsOptions.clickItem('infobooth_list_item', infoPage.id));
        }),
      ),
    { dispatch: false },
  );

  private doPageAction({ id, infobooth_toggle, actions }: InfoPageEntry): void {
    if (infobooth_toggle === InfoboothToggleEnum.Actions) void this.actionHandler.handleActions(actions);
    if (infobooth_toggle === InfoboothToggleEnum.Infobooth) {
      this.routing.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.infoPage, id] }));
    }
  }
}

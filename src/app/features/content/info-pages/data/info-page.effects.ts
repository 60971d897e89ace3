import { inject, Injectable } from '@angular/core';
import { InfoboothModel } from '@core/api/models/api-models';
import { readLatest } from '@core/data/loading/read-latest';
import { ActionHandlerService } from '@core/navigation/organiser-actions/action-handler.service';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { createEffect } from '@ngrx/effects';
import { map } from 'rxjs';
import { InfoPageApiService } from './info-page-api.service';
import { InfoPageApiActions, InfoPageDetailsActions, InfoPageListPageActions } from './info-page.actions';
import type { InfoPageEntry } from './info-page.model';

const { InfoboothToggleEnum } = InfoboothModel;

@Injectable()
export class InfoPageEffects {
  private readonly actionHandler = inject(ActionHandlerService);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(InfoPageApiService);
  private readonly routing = inject(AppRoutingFacadeService);

  readonly listPageData$ = createEffect(() =>
    readLatest({
      on: [InfoPageListPageActions.enterPage, InfoPageListPageActions.refreshPageData],
      until: [InfoPageListPageActions.leavePage],
      reloadOnSameUrl: true,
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
      reloadOnSameUrl: true,
      read: ({ infoPageId }, appName) =>
        this.api
          .getInfoPage(appName, infoPageId)
          .pipe(map((infoPage) => InfoPageApiActions.getInfoPageDetailsPageDataSuccess({ infoPage }))),
      failure: InfoPageApiActions.getInfoPageDetailsPageDataFailure,
    }),
  );

  readonly detailsAnalytics$ = createSideEffect([InfoPageDetailsActions.enterPage], ({ infoPageId }) =>
    this.analytics.viewPage('infobooth', infoPageId),
  );

  readonly selectInfoPage$ = createSideEffect(
    [InfoPageListPageActions.selectInfoPage, InfoPageDetailsActions.selectInfoPage],
    ({ infoPage }) => {
      this.doPageAction(infoPage);
      this.analytics.clickItem('infobooth_list_item', infoPage.id);
    },
  );

  private doPageAction({ id, infobooth_toggle, actions }: InfoPageEntry): void {
    if (infobooth_toggle === InfoboothToggleEnum.Actions) void this.actionHandler.handleActions(actions);
    if (infobooth_toggle === InfoboothToggleEnum.Infobooth) {
      this.routing.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.infoPage, id] }));
    }
  }
}

import { inject, Injectable } from '@angular/core';
import { ActionHandlerService } from '@core/actions/action-handler.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { readLatest } from '@core/loading/read-latest';
import { InfoboothModel } from '@core/models/api-models';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { doOn } from '@core/store/do-on';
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
      againAtTap: true,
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
      againAtTap: true,
      read: ({ infoPageId }, appName) =>
        this.api
          .getInfoPage(appName, infoPageId)
          .pipe(map((infoPage) => InfoPageApiActions.getInfoPageDetailsPageDataSuccess({ infoPage }))),
      failure: InfoPageApiActions.getInfoPageDetailsPageDataFailure,
    }),
  );

  readonly detailsAnalytics$ = doOn([InfoPageDetailsActions.enterPage], ({ infoPageId }) =>
    this.analytics.viewPage('infobooth', infoPageId),
  );

  readonly selectInfoPage$ = doOn(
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

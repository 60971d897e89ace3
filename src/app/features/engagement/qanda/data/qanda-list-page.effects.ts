import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { forkJoin, map, tap } from 'rxjs';
import { QandaApiService } from './qanda-api.service';
import { QandaApiActions, QandaListPageActions } from './qanda.actions';

@Injectable()
export class QandaListPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(QandaApiService);

  readonly fetchQandaListPageData$ = createEffect(() =>
    readLatest({
      on: [QandaListPageActions.enterPage, QandaListPageActions.refreshPageData],
      until: [QandaListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ qandaModuleId }, appName) =>
        forkJoin({
          qandaModule: this.api.getQandaModule(appName, qandaModuleId),
          qandas: this.api.getQandas(appName),
        }).pipe(map(QandaApiActions.getQandaListPageDataSuccess)),
      failure: QandaApiActions.getQandaListPageDataFailure,
    }),
  );

  readonly navigateToQandaPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(QandaListPageActions.selectQanda),
      tap(({ qandaId }) => this.analytics.clickItem('qanda_list_item', qandaId)),
      map(({ qandaId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.qanda, qandaId] })),
    ),
  );
}

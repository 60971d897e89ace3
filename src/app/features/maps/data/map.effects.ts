import { inject, Injectable } from '@angular/core';
import { MapModel } from '@core/api/models/api-models';
import { ImageService } from '@core/content/images/image.service';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { forkJoin, map, of, switchMap, tap, type Observable } from 'rxjs';
import { MapApiService } from './map-api.service';
import { calculateMapSize } from './map-geometry';
import { MapApiActions, MapDetailActions, MapListActions } from './map.actions';
import type { MapRecord } from './map.model';

@Injectable()
export class MapEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(MapApiService);
  private readonly images = inject(ImageService);

  readonly loadMaps$ = createEffect(() =>
    readLatest({
      on: [MapListActions.enterList, MapListActions.refreshPageData],
      until: [MapListActions.leavePage],
      reloadOnSameUrl: true,
      read: (_, appName) =>
        forkJoin({ maps: this.api.getMaps(appName), modules: this.api.getModules(appName) }).pipe(
          map(MapApiActions.getMapsSuccess),
        ),
      failure: MapApiActions.getMapsFailure,
    }),
  );

  readonly navigateToDetail$ = createEffect(() =>
    this.actions$.pipe(
      ofType(MapListActions.selectMap),
      tap(({ mapId }) => this.analytics.clickItem('map_list_item', mapId)),
      map(({ mapId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.map, mapId] })),
    ),
  );

  readonly mapDetailData$ = createEffect(() =>
    readLatest({
      on: [MapDetailActions.enterDetail],
      until: [MapDetailActions.leavePage],
      read: ({ mapId }, appName) =>
        this.api.getMaps(appName).pipe(switchMap((maps) => this.open(maps.find(({ id }) => id === mapId)))),
      failure: MapApiActions.getMapsFailure,
    }),
  );

  readonly mapDetailAnalytics$ = createSideEffect([MapDetailActions.enterDetail], ({ mapId }) =>
    this.analytics.viewPage('map', mapId),
  );

  private open(record: MapRecord | undefined): Observable<Action> {
    if (record?.map_type === MapModel.MapTypeEnum.Gmap) return of(MapDetailActions.loadGmap({ map: record }));
    if (!record?.image) return of(MapDetailActions.loadFailure());
    return this.images
      .findSize(record.image)
      .pipe(
        map((size) =>
          size
            ? MapDetailActions.loadImageMap({ map: record, mapSize: calculateMapSize(size) })
            : MapDetailActions.loadFailure(),
        ),
      );
  }
}

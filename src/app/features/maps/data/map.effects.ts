import { inject, Injectable } from '@angular/core';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ImageService } from '@core/images/image.service';
import { readLatest } from '@core/loading/read-latest';
import { MapModel } from '@core/models/api-models';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { doOn } from '@core/store/do-on';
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
      againAtTap: true,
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

  readonly mapDetailAnalytics$ = doOn([MapDetailActions.enterDetail], ({ mapId }) =>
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

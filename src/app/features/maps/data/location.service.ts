import { inject, Service } from '@angular/core';
import { LocationResourceTypeEnum } from '@core/api/models/api-models';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import type { Location } from './location.model';

/** Returns the ids of the map and the pin that a location opens, or `undefined` if the location is only a name. */
export function mapTargetOf(location: Location): { mapId: number; pindrops?: number } | undefined {
  const kind = location.model_type || location.resourcetype;
  if (kind === LocationResourceTypeEnum.locationMap) return { mapId: location.id };
  if (kind === LocationResourceTypeEnum.pindrop && location.map) return { mapId: location.map, pindrops: location.id };
  return undefined;
}

@Service()
export class LocationService {
  private readonly appCore = inject(AppCoreFacadeService);

  openLocation(location: Location): void {
    const target = mapTargetOf(location);
    if (!target) return;
    const { mapId, ...queryParams } = target;
    this.appCore.dispatch(
      NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.map, mapId], extras: { queryParams } }),
    );
  }
}

import { inject, Service } from '@angular/core';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';

@Service()
export class AgendaModuleService {
  private readonly routing = inject(AppRoutingFacadeService);

  openModuleWithFilterOpen(moduleId: number): void {
    this.routing.dispatch(
      NavigationActions.goToAppModule({
        urlSegments: [moduleId, MODULE_ROUTE_PATHS.agenda],
        extras: { info: 'by tap', queryParams: { tracksOpen: true } },
      }),
    );
  }
}

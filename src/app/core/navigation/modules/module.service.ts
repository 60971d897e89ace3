import { inject, Injector, Service } from '@angular/core';
import { ModuleModel } from '@core/api/models/api-models';
import { failFast } from '@core/device/scripts/import-script';
import type { NavigationExtrasWithInfo } from '@core/routing/navigation-info';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Store } from '@ngrx/store';
import { defer, forkJoin, map, of, type Observable } from 'rxjs';
import { DirectLinkApiService } from './direct-link-api.service';
import { hasPage } from './has-page';
import { ModuleApiService } from './module-api.service';
import type { AppModuleRecord } from './module.model';

const SEGMENTS = new Map<string, string>(Object.entries(MODULE_ROUTE_PATHS));

/** Creates a module's menu link, and opens the module's page or, for a direct link, runs its actions. */
@Service()
export class ModuleService {
  private readonly analytics = inject(AnalyticsService);
  private readonly directLinkApi = inject(DirectLinkApiService);
  private readonly injector = inject(Injector);
  private readonly moduleApi = inject(ModuleApiService);
  private readonly store = inject(Store);

  getModule(appName: string, moduleId: number): Observable<AppModuleRecord> {
    return this.moduleApi.getModule(appName, moduleId);
  }

  /**
   * Returns a path relative to `/{app}`. For a module without a page, such as a direct link, the path ends after the
   * id, and `moduleGuard` runs the link's actions.
   */
  getRouterCommandsForModule({ id, type }: AppModuleRecord): (string | number)[] {
    const segment = SEGMENTS.get(type);
    return segment ? [ROUTE_PATHS.module, id, segment] : [ROUTE_PATHS.module, id];
  }

  /**
   * Opens the module's page or, for a direct link, runs the link's actions. Emits when the page is opening or the
   * actions have started. Fails for a type without a page, and for an unknown direct link.
   */
  handleModule(module: AppModuleRecord, extras?: NavigationExtrasWithInfo): Observable<void> {
    return defer(() => {
      this.analytics.clickItem('module', module.id);
      if (module.type === ModuleModel.TypeEnum.Directlink) return this.runDirectLink(module);

      if (!hasPage(module.type)) throw new Error(`No page shows a module of type "${module.type}".`);
      const urlSegments = [module.id, MODULE_ROUTE_PATHS[module.type]];
      this.store.dispatch(NavigationActions.goToAppModule({ urlSegments, extras }));
      return of(undefined);
    });
  }

  private runDirectLink({ app, id }: AppModuleRecord): Observable<void> {
    return forkJoin([
      this.directLinkApi.getDirectLinks(app),
      failFast(() => import('../organiser-actions/action-handler.service')),
    ]).pipe(
      map(([links, { ActionHandlerService }]) => this.injector.get(ActionHandlerService).runDirectLink(id, links)),
    );
  }
}

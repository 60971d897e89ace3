import { inject, Service } from '@angular/core';
import { MenuStyleEnum } from '@core/api/models/api-models';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { StoreFacade } from '@core/util/store/store-facade';
import { combineLatest, delay, distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { NavigationSelectors } from './navigation.selectors';

/** How long the left menu takes to change its width. */
const COLLAPSE_DURATION_MS = 400;

@Service()
export class NavigationFacadeService extends StoreFacade {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly settings$ = this.store.select(AppCoreSelectors.selectAppSettings);

  getModules() {
    return this.store.select(NavigationSelectors.modules);
  }

  getHomeId() {
    return this.store.select(NavigationSelectors.homeId);
  }

  getModulesLoaded() {
    return this.store.select(NavigationSelectors.modulesLoaded);
  }

  haveModulesFailed() {
    return this.store.select(NavigationSelectors.modulesFailed);
  }

  getInitialising() {
    return this.store.select(NavigationSelectors.initialising);
  }

  getLeftSidebarCollapsed() {
    return this.store.select(NavigationSelectors.leftSidebarCollapsed);
  }

  /** Emits after the menu's animation, for pages whose layout depends on the remaining width. */
  getLeftSidebarCollapseComplete() {
    return this.getLeftSidebarCollapsed().pipe(delay(COLLAPSE_DURATION_MS));
  }

  getRightSidebarItems() {
    return this.store.select(NavigationSelectors.rightSidebarItems);
  }

  getTabbarModules() {
    return this.store.select(NavigationSelectors.tabbarModules);
  }

  getShouldDisplayToolbar() {
    return combineLatest([this.settings$, this.authentication.hasAppAccess()]).pipe(
      map(([settings, hasAccess]) => hasAccess || (settings?.privacy === 'public' && !settings.toggle_passcode)),
      distinctUntilChanged(),
    );
  }

  getShouldDisplayTabbar() {
    return this.settings$.pipe(
      map((settings) => settings?.menu_settings?.menu_style === MenuStyleEnum.Tabbar),
      distinctUntilChanged(),
      switchMap((usesTabs) =>
        usesTabs ? this.breakpoints.matches(`(max-width: ${BREAKPOINTS.Medium}px)`) : of(false),
      ),
      distinctUntilChanged(),
    );
  }

  getShouldDisplaySidebbar() {
    return this.getShouldDisplayTabbar().pipe(map((tabbar) => !tabbar));
  }
}

import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { injectAppName } from '@core/app/current-app-name';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import type { AppModuleRecord } from '@core/navigation/modules/module.model';
import { ModuleService } from '@core/navigation/modules/module.service';
import { AppRoutingFacadeService } from '@core/routing/app-routing-facade.service';
import type { Observable } from 'rxjs';

export interface MenuModule extends AppModuleRecord {
  /** Router commands for an absolute URL, so that the link also works in an overlay. */
  routeCommands: (string | number)[];
}

const toCurrentSignal = <T>(stream: Observable<T>) => toSignal(stream, { requireSync: true });

/** The state that the left menu, the tab bar and the toolbar share. */
@Service()
export class MenuStateService {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly moduleService = inject(ModuleService);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly portal = inject(PortalService);

  private readonly appName = injectAppName();
  private readonly hasAccess = toCurrentSignal(this.authentication.hasAppAccess());
  private readonly loginRequired = toCurrentSignal(this.authentication.isLoginRequired());
  private readonly passcodeRequired = toCurrentSignal(this.authentication.isPasscodeRequired());
  private readonly isFetchingModules = toCurrentSignal(this.navigation.getInitialising());
  private readonly modulesFailed = toCurrentSignal(this.navigation.haveModulesFailed());
  private readonly visibleModules = toCurrentSignal(this.navigation.getModules());
  private readonly visibleTabModules = toCurrentSignal(this.navigation.getTabbarModules());

  readonly settings = toCurrentSignal(inject(AppCoreFacadeService).getAppSettings());
  readonly selectedModuleId = toCurrentSignal(inject(AppRoutingFacadeService).getCurrentModuleId());
  readonly modulesLoaded = toCurrentSignal(this.navigation.getModulesLoaded());
  readonly collapsed = toCurrentSignal(this.navigation.getLeftSidebarCollapsed());

  /** Whether there is no menu because the event's modules have failed to load. */
  readonly hasFailed = computed(() => this.hasAccess() && this.modulesFailed());
  readonly initialising = computed(
    () => this.isFetchingModules() || (this.hasFailed() && this.readRetry.isTryingAgain()),
  );

  readonly modules = computed(() => this.withLinks(this.visibleModules()));
  readonly tabbarModules = computed(() => this.withLinks(this.visibleTabModules()));

  /** The portal to which the user can return. Read from storage again whenever the event's settings change. */
  readonly portalConfig = computed(() => {
    const settings = this.settings();
    return settings && this.portal.getPortalConfigForApp(settings.url_name);
  });

  /**
   * `false` if the event has only one module and no portal. While the modules load, this is `true` for users with
   * access, to reserve the menu's space.
   */
  readonly offersLeftMenu = computed(() => {
    if (this.initialising() || this.hasFailed()) return this.hasAccess();
    const isOpenToUser = this.hasAccess() || this.settings()?.privacy === 'public';
    return isOpenToUser && (this.modules().length > 1 || this.portalConfig() !== undefined);
  });

  readonly offersRightMenu = computed(() => !this.loginRequired() && !this.passcodeRequired());

  private withLinks(modules: AppModuleRecord[]): MenuModule[] {
    return modules.map((module) => ({
      ...module,
      routeCommands: ['/', this.appName(), ...this.moduleService.getRouterCommandsForModule(module)],
    }));
  }
}

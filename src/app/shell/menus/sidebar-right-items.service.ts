import { inject, Service } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { BannerActions } from '@core/app/consent/banner.actions';
import { ContainerService } from '@core/app/environment/container.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { DeviceService } from '@core/device/native/device.service';
import type { RightSidebarItem } from '@core/navigation/menus/navigation.model';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROOT_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { TosDialogService } from '@features/auth/ui/tos-dialog.service';
import { combineLatest, filter, map, type Observable } from 'rxjs';
import { PwaInstallService } from '../pwa/pwa-install.service';
import { injectConfirmLogout } from './confirm-logout';
import { RIGHT_SIDEBAR_ENTRIES, visibleRightSidebarItems } from './sidebar-right-entries';

/** Returns the entries of the user menu, and runs the action of a selected entry. */
@Service()
export class SidebarRightItemsService {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly confirmLogout = injectConfirmLogout();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly container = inject(ContainerService);
  private readonly device = inject(DeviceService);
  private readonly install = inject(PwaInstallService);
  private readonly tosDialog = inject(TosDialogService);
  private readonly visibility$ = toObservable(inject(PEOPLE_VISIBILITY));

  getRightSidebarItems(): Observable<RightSidebarItem[]> {
    return combineLatest([
      this.appCore.getAppSettings(),
      this.authentication.getAuthenticatedPerson(),
      this.visibility$,
      this.install.canInstall$,
    ]).pipe(
      map(([settings, person, visibility, canInstall]) =>
        visibleRightSidebarItems({
          settings,
          person,
          canInstall,
          badgeVisible: visibility?.badge ?? true,
          isRunningInContainer: !!settings && this.container.isRunningInContainer(settings.url_name),
          isIos: this.device.isIos(),
        }),
      ),
    );
  }

  run({ className }: RightSidebarItem): void {
    const userPage = RIGHT_SIDEBAR_ENTRIES.find((entry) => entry.className === className)?.userPage;
    if (userPage) {
      this.appCore.dispatch(
        NavigationActions.goToAppUserPage({ urlSegments: [userPage], extras: { info: 'from menu' } }),
      );
    }

    switch (className) {
      case 'login':
        this.appCore.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }));
        break;
      case 'install':
        this.install.promptDownload();
        break;
      case 'container':
        this.appCore.dispatch(NavigationActions.goToPage({ urlSegments: [ROOT_ROUTE_PATHS.container] }));
        break;
      case 'cookie-consent':
        this.appCore.dispatch(BannerActions.showCookiesCustomisation({ show: true }));
        break;
      case 'cookie-notice':
        void this.tosDialog.showCookieNotice();
        break;
      case 'log-out':
        this.confirmLogout()
          .pipe(filter(Boolean))
          .subscribe(() => this.appCore.dispatch(AuthenticationActions.logout()));
        break;
    }
  }
}

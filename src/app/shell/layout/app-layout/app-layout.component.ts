import { Component, computed, DestroyRef, effect, inject, input, output } from '@angular/core';
import { Router, RouterOutlet } from '@angular/router';
import type { AppSettings } from '@core/app/app-settings.model';
import { backgroundHidesText } from '@core/app/branding/background-hides-text';
import type { GlobalBannerConfig } from '@core/app/consent/banner.model';
import { TitleService } from '@core/app/title/title.service';
import { isBlankMarkup } from '@core/content/html/is-blank-markup';
import { cssUrl } from '@core/content/links/css-url';
import { FailedPageService } from '@core/data/loading/failed-page.service';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { SidebarService } from '@core/navigation/menus/sidebar.service';
import { pathSegments } from '@core/routing/path-segments';
import { RouterSelectors } from '@core/routing/router.selectors';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { NotificationsComponent } from '@shell/notifications/notifications.component';
import { CookieBannerComponent } from '../../banners/cookie-banner/cookie-banner.component';
import { GlobalMessageBannerComponent } from '../../banners/global-message-banner/global-message-banner.component';
import { Error404Component } from '../../error404/error404.component';
import { MenuStateService } from '../../menus/menu-state.service';
import { SideMenuComponent } from '../../menus/side-menu/side-menu.component';
import { TabbarComponent } from '../../menus/tabbar/tabbar.component';
import { DeferredCodeService } from '../../start/deferred-code.service';
import { ToolbarComponent } from '../../toolbar/toolbar/toolbar.component';
import { ScrollRestorationDirective } from '../scroll-restoration.directive';
import { SingleMainLandmarkDirective } from '../single-main-landmark.directive';

/** Arranges the menus, the toolbar and the banners around the page. */
@Component({
  selector: 'pv-app-layout',
  imports: [
    CookieBannerComponent,
    Error404Component,
    GlobalMessageBannerComponent,
    IonSplitPane,
    LoadingSpinnerComponent,
    NoDataComponent,
    NotificationsComponent,
    RouterOutlet,
    ScrollRestorationDirective,
    SideMenuComponent,
    SingleMainLandmarkDirective,
    TabbarComponent,
    ToolbarComponent,
    TranslatePipe,
  ],
  templateUrl: './app-layout.component.html',
  styleUrl: './app-layout.component.scss',
})
export class AppLayoutComponent {
  protected readonly menu = inject(MenuStateService);
  protected readonly pageTitle = inject(TitleService).pageTitle;
  protected readonly sidebar = inject(SidebarService);

  private readonly failedPage = inject(FailedPageService);
  private readonly pendingNavigation = inject(Router).currentNavigation;
  private readonly url = inject(Store).selectSignal(RouterSelectors.selectUrl);
  private readonly homeId = inject(Store).selectSignal(NavigationSelectors.homeId);

  readonly app = input.required<AppSettings>();
  readonly language = input<string>();
  readonly hasAccess = input.required<boolean>();
  readonly shouldShowToolbar = input.required<boolean>();
  readonly shouldShowSidebar = input.required<boolean>();
  readonly shouldShowTabbar = input.required<boolean>();
  readonly globalBannerConfig = input.required<GlobalBannerConfig>();
  readonly dismissBanner = output();

  /** Whether the URL is `/{app}`, and no home page is known to which the app could redirect. */
  private readonly hasNoHome = computed(() => this.homeId() === undefined && pathSegments(this.url()).length === 1);
  protected readonly isPageLost = computed(
    () => this.failedPage.hasFailed() || (this.hasNoHome() && this.menu.hasFailed()),
  );
  protected readonly hasNoPages = computed(() => this.hasNoHome() && this.menu.modulesLoaded());
  /**
   * Whether a page is still opening, such as while its guards wait for the server. At `/{app}`, this is also true until
   * the menu has loaded, because the first page of the menu may be the home page.
   */
  protected readonly awaitsPage = computed(
    () => !!this.pendingNavigation() || (this.hasNoHome() && !this.isPageLost() && !this.hasNoPages()),
  );

  protected readonly isDeferredCodeLoaded = inject(DeferredCodeService).isLoaded;
  protected readonly hasLeftMenu = computed(() => this.shouldShowSidebar() && this.menu.offersLeftMenu());
  protected readonly hasTabbar = computed(() => this.shouldShowTabbar() && this.hasAccess());
  protected readonly isCovered = computed(() => this.sidebar.openMenuSide() !== undefined);

  protected readonly shouldShowBanner = computed(() => {
    const { enabled, content, dismissable, hasDismissed } = this.globalBannerConfig();
    return this.hasAccess() && enabled && !isBlankMarkup(content) && !(dismissable && hasDismissed);
  });

  protected readonly backgroundImage = computed(() => {
    const image = this.app().theme?.background_image;
    return image ? cssUrl(`${image}?d=1920x1080`) : null;
  });

  protected readonly hidesText = computed(() => backgroundHidesText(this.app().theme));

  constructor() {
    effect(() => {
      // The error page is removed if the failed page loads after all. If the error page has the focus, moves the focus
      // to the main region.
      const errorPage = this.isPageLost() ? null : document.activeElement?.closest('pv-error404');
      errorPage?.closest('main')?.focus({ preventScroll: true });
    });
    // Resets the state of the menus. If the user switches events while a menu is open, Ionic removes the menu without
    // reporting that it has closed.
    inject(DestroyRef).onDestroy(() => this.sidebar.reset());
  }
}

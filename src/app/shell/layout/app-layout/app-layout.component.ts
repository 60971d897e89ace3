import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import type { AppSettings } from '@core/app-core/app-settings.model';
import { hidesText } from '@core/branding/hides-text';
import type { GlobalBannerConfig } from '@core/consent/banner.model';
import { isBlankMarkup } from '@core/html/is-blank-markup';
import { cssUrl } from '@core/links/css-url';
import { LostPageService } from '@core/loading/lost-page.service';
import { SidebarService } from '@core/navigation/sidebar.service';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { NotificationsComponent } from '@shared/notifications/notifications.component';
import { CookieBannerComponent } from '../../banners/cookie-banner/cookie-banner.component';
import { GlobalMessageBannerComponent } from '../../banners/global-message-banner/global-message-banner.component';
import { Error404Component } from '../../error404/error404.component';
import { MenuStateService } from '../../menus/menu-state.service';
import { SideMenuComponent } from '../../menus/side-menu/side-menu.component';
import { TabbarComponent } from '../../menus/tabbar/tabbar.component';
import { LaterCodeService } from '../../start/later-code.service';
import { ToolbarComponent } from '../../toolbar/toolbar/toolbar.component';
import { OnlyMainDirective } from '../only-main.directive';
import { ReturnsToRowDirective } from '../returns-to-row.directive';

/** Arranges the menus, the toolbar and the banners around the page. */
@Component({
  selector: 'pv-app-layout',
  imports: [
    CookieBannerComponent,
    Error404Component,
    GlobalMessageBannerComponent,
    IonSplitPane,
    LoadingSpinnerComponent,
    NotificationsComponent,
    OnlyMainDirective,
    ReturnsToRowDirective,
    RouterOutlet,
    SideMenuComponent,
    TabbarComponent,
    ToolbarComponent,
    TranslatePipe,
  ],
  templateUrl: './app-layout.component.html',
  styleUrl: './app-layout.component.scss',
})
export class AppLayoutComponent {
  protected readonly isPageLost = inject(LostPageService).isLost;
  protected readonly menu = inject(MenuStateService);
  protected readonly sidebar = inject(SidebarService);

  readonly app = input.required<AppSettings>();
  readonly language = input<string>();
  readonly hasAccess = input.required<boolean>();
  readonly shouldShowToolbar = input.required<boolean>();
  readonly shouldShowSidebar = input.required<boolean>();
  readonly shouldShowTabbar = input.required<boolean>();
  readonly globalBannerConfig = input.required<GlobalBannerConfig>();
  readonly dismissBanner = output();

  protected readonly hasMenus = inject(LaterCodeService).hasArrived;
  protected readonly hasLeftMenu = computed(() => this.shouldShowSidebar() && this.menu.offersLeftMenu());
  protected readonly hasTabbar = computed(() => this.shouldShowTabbar() && this.hasAccess());
  protected readonly isCovered = computed(() => this.sidebar.openSide() !== undefined);

  protected readonly shouldShowBanner = computed(() => {
    const { enabled, content, dismissable, hasDismissed } = this.globalBannerConfig();
    return this.hasAccess() && enabled && !isBlankMarkup(content) && !(dismissable && hasDismissed);
  });

  protected readonly backgroundImage = computed(() => {
    const image = this.app().theme.background_image;
    return image ? cssUrl(`${image}?d=1920x1080`) : null;
  });

  protected readonly hidesText = computed(() => hidesText(this.app().theme));

  constructor() {
    // A menu that is removed while open, on the way to another event, never says that it has closed.
    inject(DestroyRef).onDestroy(() => this.sidebar.reset());
  }
}

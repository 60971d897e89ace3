import { afterNextRender, Component, DestroyRef, inject, Injector, ViewEncapsulation } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { BrandingService } from '@core/app/branding/branding.service';
import { BannerFacadeService } from '@core/app/consent/banner-facade.service';
import { BannerActions } from '@core/app/consent/banner.actions';
import { I18nService } from '@core/app/i18n/i18n.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { DoubleTapBlockerService } from '@core/interaction/double-tap-blocker.service';
import { FocusService } from '@core/interaction/focus.service';
import { NavigationFacadeService } from '@core/navigation/menus/navigation-facade.service';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { topOverlay } from '@core/overlays/dialogs/top-overlay';
import { FirstRenderService } from '@core/routing/first-render.service';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { NavigationActions } from '@core/routing/navigation.actions';
import { pathSegments } from '@core/routing/path-segments';
import { isQueryRewrite } from '@core/routing/rewrite-query';
import { deepestRouteData } from '@core/routing/route-data';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { distinctUntilChanged, EMPTY, filter, map, of, switchMap } from 'rxjs';
import { OpenEventService } from '../start/open-event.service';
import { SplashScreenService } from '../start/splash-screen.service';
import { AppLayoutComponent } from './app-layout/app-layout.component';

/**
 * The route `/{app}`, which contains every page of an event. If the user switches events, the router reuses the
 * component.
 */
@Component({
  selector: 'pv-app-page',
  imports: [AppLayoutComponent, LoadingSpinnerComponent],
  template: `
    @let app = settings();
    @if (app && showsPages()) {
      <pv-app-layout
        [app]="app"
        [globalBannerConfig]="globalBannerConfig()"
        [hasAccess]="hasAccess()"
        [language]="language()"
        [shouldShowSidebar]="shouldShowSidebar()"
        [shouldShowTabbar]="shouldShowTabbar()"
        [shouldShowToolbar]="shouldShowToolbar()"
        (dismissBanner)="dismissBanner()"
      />
    } @else {
      <pv-loading-spinner />
    }
  `,
  // The styles for printing and for forced-colours mode apply to all pages. They load with this component, because they
  // aren't needed earlier.
  styles: "@use 'print'; @use 'forced-colors';",
  encapsulation: ViewEncapsulation.None,
})
export class AppPageComponent {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly banner = inject(BannerFacadeService);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly router = inject(Router);
  private readonly navigationEnd$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));

  protected readonly settings = toSignal(this.appCore.getAppSettings());
  protected readonly language = toSignal(inject(I18nService).language$);
  protected readonly hasAccess = toSignal(inject(AuthenticationFacadeService).hasAppAccess(), { requireSync: true });
  protected readonly shouldShowToolbar = toSignal(this.navigation.getShouldDisplayToolbar(), { requireSync: true });
  protected readonly shouldShowSidebar = toSignal(this.navigation.getShouldDisplaySidebbar(), { requireSync: true });
  protected readonly shouldShowTabbar = toSignal(this.navigation.getShouldDisplayTabbar(), { requireSync: true });
  protected readonly globalBannerConfig = toSignal(this.banner.getGlobalBannerConfig(), { requireSync: true });
  protected readonly showsPages = inject(OpenEventService).showsPages;

  constructor() {
    // Hides the splash screen now, because the router creates this component only after it has loaded the page's code.
    inject(SplashScreenService).hide();
    inject(DoubleTapBlockerService);
    this.setupRedirectToHomePage();
    this.setupFocusMainOnNavigate();
    this.navigation.dispatch(NavigationUiActions.created());
    const branding = inject(BrandingService);
    const i18n = inject(I18nService);
    // Applies the colours and languages of the event here, because only the pages inside the event use them.
    this.appCore
      .getAppSettings()
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe((settings) => {
        branding.initialise(settings);
        i18n.initialiseAppLanguages(settings);
      });
    inject(DestroyRef).onDestroy(() => {
      this.navigation.dispatch(NavigationUiActions.destroyed());
      branding.reset();
    });
  }

  protected dismissBanner(): void {
    this.banner.dispatch(BannerActions.dismissGlobalBanner());
  }

  private setupRedirectToHomePage(): void {
    this.navigationEnd$
      .pipe(
        map(({ urlAfterRedirects }) => pathSegments(urlAfterRedirects)),
        switchMap((segments) => (segments.length === 1 ? this.watchHomeId() : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe((moduleId) =>
        // Replaces `/{app}` in the browser's history. Otherwise, Back would lead there, and redirect here again.
        this.navigation.dispatch(
          NavigationActions.goToAppModule({ urlSegments: [moduleId], extras: { replaceUrl: true, info: 'to home' } }),
        ),
      );
  }

  private watchHomeId() {
    return this.appCore.getAppSettings().pipe(
      filter(() => this.showsPages()),
      switchMap(() => this.navigation.getHomeId()),
      filter((moduleId) => moduleId !== undefined),
      distinctUntilChanged(),
    );
  }

  private setupFocusMainOnNavigate(): void {
    const firstRender = inject(FirstRenderService);
    const focus = inject(FocusService);
    const injector = inject(Injector);
    // While a menu closes, none of its entries has the focus any more. So the menu itself counts as the focused
    // element.
    const focused = () => document.querySelector('ion-menu.show-menu') ?? document.activeElement;
    this.navigationEnd$
      .pipe(
        filter(() => !isQueryRewrite(this.router.lastSuccessfulNavigation())),
        filter(() => deepestRouteData(this.router.routerState.snapshot.root).focusMainOnNavigate === true),
        map(focused),
        // Moving the focus forces a layout, which would delay the first page of a visit. On the first page, the focus
        // therefore moves only when the page is visible, and only if the user hasn't moved it in the meantime. A page
        // that was opened from a menu can't be the first page.
        switchMap((before, index) =>
          index > 0 || navigationInfoOf(this.router.lastSuccessfulNavigation()) === 'from menu'
            ? of(() => true)
            : firstRender.settled$.pipe(map(() => () => focused() === before)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((isFree) => {
        const focusMain = () => {
          if (!isFree()) return;
          const dialog = topOverlay();
          // Ionic sets `pointer-events: none` on a closing dialog, but its focus trap would still take the focus back.
          if (dialog?.style.pointerEvents === 'none') dialog.classList.add('ion-disable-focus-trap');
          focus.focusElementBySelector('main.app__body');
        };
        // Uses an early render phase, so that a page can move the focus to its own field afterwards.
        afterNextRender({ write: focusMain }, { injector });
      });
  }
}

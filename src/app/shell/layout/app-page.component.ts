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

/** The route `/{app}`: every page of an event is drawn inside it. It lives on across a change of event. */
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
  // Styles for all that is in the frame. They come with it, since nobody prints or needs forced colours before.
  styles: "@use 'print'; @use 'forced-colors';",
  encapsulation: ViewEncapsulation.None,
})
export class AppPageComponent {
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly banner = inject(BannerFacadeService);
  private readonly navigation = inject(NavigationFacadeService);
  private readonly router = inject(Router);
  private readonly arrivals$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));

  protected readonly settings = toSignal(this.appCore.getAppSettings());
  protected readonly language = toSignal(inject(I18nService).language$);
  protected readonly hasAccess = toSignal(inject(AuthenticationFacadeService).hasAppAccess(), { requireSync: true });
  protected readonly shouldShowToolbar = toSignal(this.navigation.getShouldDisplayToolbar(), { requireSync: true });
  protected readonly shouldShowSidebar = toSignal(this.navigation.getShouldDisplaySidebbar(), { requireSync: true });
  protected readonly shouldShowTabbar = toSignal(this.navigation.getShouldDisplayTabbar(), { requireSync: true });
  protected readonly globalBannerConfig = toSignal(this.banner.getGlobalBannerConfig(), { requireSync: true });
  protected readonly showsPages = inject(OpenEventService).showsPages;

  constructor() {
    // Until now, the code of the page may still have been on its way.
    inject(SplashScreenService).hide();
    inject(DoubleTapBlockerService);
    this.setupRedirectToHomePage();
    this.setupFocusMainOnNavigate();
    this.navigation.dispatch(NavigationUiActions.created());
    const branding = inject(BrandingService);
    const i18n = inject(I18nService);
    // The pages outside the events have a look and a language of their own.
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
    this.arrivals$
      .pipe(
        map(({ urlAfterRedirects }) => pathSegments(urlAfterRedirects)),
        switchMap((segments) => (segments.length === 1 ? this.followHomepage() : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe((moduleId) =>
        // The bare address stays out of the browser's history, where it would bounce the Back button forward again.
        this.navigation.dispatch(
          NavigationActions.goToAppModule({ urlSegments: [moduleId], extras: { replaceUrl: true, info: 'to home' } }),
        ),
      );
  }

  private followHomepage() {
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
    // A menu that closes has let go of the focus, and hands it on to what its entry has opened.
    const focused = () => document.querySelector('ion-menu.show-menu') ?? document.activeElement;
    this.arrivals$
      .pipe(
        filter(() => !isQueryRewrite(this.router.lastSuccessfulNavigation())),
        filter(() => deepestRouteData(this.router.routerState.snapshot.root).focusMainOnNavigate === true),
        map(focused),
        // Taking the focus makes the browser lay the page out. So on the first page of a visit that waits until the
        // page is shown, and is left out if the user has moved the focus by then. One from the menu is not the first.
        switchMap((before, index) =>
          index > 0 || navigationInfoOf(this.router.lastSuccessfulNavigation()) === 'from menu'
            ? of(() => true)
            : firstRender.settled$.pipe(map(() => () => focused() === before)),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((isFree) => {
        const focusMain = () => {
          if (isFree()) focus.focusElementBySelector('main.app__body');
        };
        // The earliest phase, so that a page that focuses a field of its own has the last word.
        afterNextRender({ write: focusMain }, { injector });
      });
  }
}

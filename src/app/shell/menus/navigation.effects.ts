import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { I18nService } from '@core/app/i18n/i18n.service';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { NavigationApiActions, NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { NavigationSelectors } from '@core/navigation/menus/navigation.selectors';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { stagger } from '@core/util/streams/stagger';
import { TosDialogService } from '@features/auth/ui/tos-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { NavigationApiService } from '@shell/menus/navigation-api.service';
import { EMPTY, exhaustMap, filter, map, merge, skip, switchMap, take, takeUntil } from 'rxjs';

@Injectable()
export class NavigationEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(NavigationApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly i18n = inject(I18nService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly portal = inject(PortalService);
  private readonly tosDialog = inject(TosDialogService);
  private readonly appName = injectAppName();
  private readonly hasFailed = inject(Store).selectSignal(NavigationSelectors.modulesFailed);
  /** Emits on each navigation if the menu failed to load, so that the menu is refetched. */
  private readonly navigationWithoutMenu$ = inject(Router).events.pipe(
    filter((event) => event instanceof NavigationEnd && this.hasFailed()),
  );
  private readonly isStarting = inject(Store).selectSignal(AppCoreSelectors.selectAppInitialising);
  /**
   * Emits after a login or logout, to refetch the menu, because visitors may see fewer modules than users. Emits
   * nothing while the app is being initialised for an event, because the menu is fetched then anyway.
   */
  private readonly loginChanged$ = inject(Store)
    .select(AuthenticationSelectors.selectLoginSerial)
    .pipe(
      skip(1),
      filter(() => !this.isStarting()),
    );
  private readonly settings = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly menuDestroyed$ = this.actions$.pipe(ofType(NavigationUiActions.destroyed));

  readonly followAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationUiActions.created),
      switchMap(() => this.authentication.hasAppAccess().pipe(takeUntil(this.menuDestroyed$))),
      map((hasAccess) => NavigationUiActions.accessChanged({ hasAccess })),
    ),
  );

  readonly fetchModules$ = createEffect(() =>
    readLive({
      on: [NavigationUiActions.accessChanged],
      until: [NavigationUiActions.destroyed],
      changes: () =>
        merge(
          this.messaging.getMessageStream(['module']).pipe(stagger()),
          this.navigationWithoutMenu$,
          this.loginChanged$,
        ),
      read: ({ hasAccess }, appName) =>
        hasAccess
          ? this.api.getModules(appName).pipe(map((modules) => NavigationApiActions.getModulesSuccess({ modules })))
          : EMPTY,
      failure: NavigationApiActions.getModulesFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
      isReadAtStart: true,
      seenIn: () => 'layout',
    }),
  );

  readonly appImageClicked$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationUiActions.appImageClicked),
      map(() => AppCoreActions.navigateHome({ byTap: true })),
    ),
  );

  readonly portalReturnClick$ = createSideEffect([NavigationUiActions.portalReturnClick], () =>
    this.portal.returnToParentPortal(this.appName()),
  );

  readonly openTermsAndConditionsDialog$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NavigationUiActions.openTermsAndConditions),
        exhaustMap(() => this.tosDialog.showTosDialog(this.appName())),
      ),
    { dispatch: false },
  );

  readonly loadLanguage$ = createSideEffect([NavigationUiActions.loadLanguage], ({ languageCode }) => {
    this.i18n.setLanguage(this.appName(), languageCode);
    // Reloads the app, because all loaded data is in the previous language.
    location.reload();
  });

  /**
   * Collapses the left menu if the event's settings say so, but only on a wide screen, where the menu is next to the
   * page.
   */
  readonly defaultCollapseSidebar$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      filter(() => this.settings()?.menu_settings?.default_sidebar_collapsed === true),
      switchMap(() => this.isWide().pipe(take(1), filter(Boolean))),
      map(() => NavigationUiActions.setLeftSidebarCollapsed({ collapsed: true })),
    ),
  );

  readonly expandSidebarWhenNarrow$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationUiActions.created),
      switchMap(() => this.isWide().pipe(takeUntil(this.menuDestroyed$))),
      filter((isWide) => !isWide),
      map(() => NavigationUiActions.setLeftSidebarCollapsed({ collapsed: false })),
    ),
  );

  private isWide() {
    return this.breakpoints.matches(`(min-width: ${BREAKPOINTS.ExtraLarge}px)`);
  }
}

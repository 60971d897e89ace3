import { inject, Injectable } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import type { PortalApp } from '@core/app/portal/portal.model';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { readLatest } from '@core/data/loading/read-latest';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { map, mergeMap, tap } from 'rxjs';
import { messageOf } from './error-message';
import { PortalApiService } from './portal-api.service';
import { PortalInfoPageActions, PortalListPageActions } from './portal.actions';
import { PortalSelectors } from './portal.selectors';

/** The URL segment of an event's info page, below the URL of the portal module. */
export const PORTAL_INFO_PATH = 'app';

/** Opens an event from its portal, and passes the user's credentials on to it. */
@Injectable()
export class PortalEntryEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(PortalApiService);
  private readonly portal = inject(PortalService);
  private readonly store = inject(Store);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly toasts = inject(ToastService);
  private readonly appName = injectAppName();
  private readonly settings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly oneSignalUserId = this.store.selectSignal(AppCoreSelectors.selectOneSignalUserId);
  private readonly portalModule = this.store.selectSignal(PortalSelectors.selectPortalModule);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);

  readonly goFromList$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalListPageActions.goToPortalApp),
      tap(({ portalApp }) => this.analytics.clickItem('portal_list_item', portalApp.id)),
      map(({ portalApp }) =>
        portalApp.hide_description
          ? NavigationActions.goToAppModule({
              urlSegments: [portalApp.module, MODULE_ROUTE_PATHS.portal, PORTAL_INFO_PATH, portalApp.id],
            })
          : this.enter(portalApp),
      ),
    ),
  );

  readonly goFromInfoPage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalInfoPageActions.goToPortalApp),
      tap(({ portalApp }) => this.analytics.clickItem('portal_info_enter', portalApp.id)),
      map(({ portalApp }) => this.enter(portalApp)),
    ),
  );

  readonly authorise$ = createEffect(() =>
    readLatest({
      on: [PortalListPageActions.preauthNavToPortalApp],
      // A late response must not open the event if the user has left the page in the meantime.
      until: [PortalListPageActions.leavePage, PortalInfoPageActions.leavePage],
      read: ({ portalApp }, appName) =>
        this.api
          .authorisePortalNavigation(appName, this.portalModule()?.id ?? portalApp.module, portalApp.id)
          .pipe(mergeMap(({ token, otpSignature }) => this.transferLogin(portalApp.related_app, token, otpSignature))),
      failure: ({ error }, { portalApp }) =>
        PortalListPageActions.preauthNavToPortalAppFailure({ error, portal: portalApp }),
      suppressErrorToast: true,
      // A later retry could open the event when the user no longer expects it.
      canTryAgain: false,
    }),
  );

  readonly authoriseFailure$ = createSideEffect(
    [PortalListPageActions.preauthNavToPortalAppFailure],
    ({ error, portal }) => {
      if (hasStatus(error, 401)) {
        // Opens the event without credentials. The event then asks the user to log in if necessary.
        this.endOtherLogins(portal.related_app);
        this.portal.goToPortalState(portal.related_app);
      } else if (hasStatus(error, 403)) this.toasts.error('AUTHENTICATION_ACCESS_DENIED_CONTENT');
      else this.toasts.errorUnlessShown(error, messageOf(error));
    },
  );

  readonly goToPortalState$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PortalListPageActions.goToPortalState),
      map(({ appUrl }) => NavigationActions.goToPage({ urlSegments: [appUrl] })),
    ),
  );

  private enter(portalApp: PortalApp): Action {
    this.portal.setPortalConfigForApp(portalApp.related_app, {
      target: portalApp.related_app,
      portal: this.appName(),
      portal_name: this.settings()?.name ?? '',
      oneSignalUserId: this.oneSignalUserId(),
    });
    return PortalListPageActions.preauthNavToPortalApp({ portalApp });
  }

  private transferLogin(app: string, token: string | undefined, otpSignature: string | null): Action[] {
    const login = this.userAuthInfo();
    const actions: Action[] = [];
    if (token && login) {
      const userAuthInfo = { ...login, auth: { ...login.auth, token } };
      actions.push(AuthenticationActions.setUserAuthInfo({ userAuthInfo, app }));
    } else this.endOtherLogins(app);
    if (otpSignature) actions.push(AuthenticationActions.mfaSetOtpSignature({ otpSignature }));
    return [...actions, PortalListPageActions.goToPortalState({ appUrl: app })];
  }

  private endOtherLogins(app: string): void {
    const login = this.userAuthInfo();
    if (login) this.storedLogin.endOtherUsersLogins(app, login);
  }
}

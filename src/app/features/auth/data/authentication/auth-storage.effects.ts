import { inject, Injectable } from '@angular/core';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import { injectAppName } from '@core/app/current-app-name';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { PasscodeTokens, UserAuthInfo } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { lastUsernameStorage } from '@core/authentication/last-user';
import { findOtpSignature, type StoredOtpSignature } from '@core/authentication/otp-signature';
import { injectRequestedUrl, isPublicOrOutsideEvents } from '@core/authentication/requested-url';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { RealtimeApiActions } from '@core/data/realtime/realtime.actions';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { tabStorage } from '@core/device/storage/tab-storage';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { environment } from '@environments/environment';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, switchMap, take } from 'rxjs';
import { AnonymousTokenService } from './anonymous-token.service';
import { loginAwaitingCode } from './login-awaiting-code';
import { TokenBackupService } from './token-backup.service';

const PASSCODES_KEY = 'passcodeToken';
const ANONYMOUS_TOKEN_KEY = 'anon-token';

/**
 * Stores the URL of the requested page for this browser tab, because the app restarts during the login, for example
 * after single sign-on.
 */
const redirectUrlStorage = (appName: string) => tabStorage(`${appName}-page-asked-for`);

interface StoredRedirectUrl {
  redirectUrl: string;
  askedBy?: string;
}

/** Reads the stored login data when an event opens, and stores changes to it. */
@Injectable()
export class AuthStorageEffects {
  private readonly actions$ = inject(Actions);
  private readonly anonymousTokens = inject(AnonymousTokenService);
  private readonly appName = injectAppName();
  private readonly tokenBackup = inject(TokenBackupService);
  private readonly requestedUrl = injectRequestedUrl();
  private readonly portals = inject(PortalService);
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly store = inject(Store);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  private readonly endedLogin = this.store.selectSignal(AuthenticationSelectors.selectEndedLogin);
  private readonly redirectUrl = this.store.selectSignal(AuthenticationSelectors.selectRedirectUrl);
  private readonly askedBy = this.store.selectSignal(AuthenticationSelectors.selectAskedBy);
  private readonly anonymousToken = this.store.selectSignal(AuthenticationSelectors.selectAnonymousToken);

  readonly initialisePersistedAuthData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseApp),
      switchMap(({ appName }) =>
        this.actions$.pipe(
          ofType(AppCoreApiActions.loadAppSettingsSuccess),
          take(1),
          map(() => AuthenticationActions.initialisePersistedAuthDataSuccess(this.readPersistedAuthData(appName))),
        ),
      ),
    ),
  );

  readonly persistUserAuthInfo$ = createSideEffect(
    [
      AuthenticationActions.completed,
      AuthenticationActions.setUserAuthInfo,
      AuthenticationApiActions.exchangeAuthTokenSuccess,
    ],
    (action) => {
      const userAuthInfo = 'userAuthInfo' in action ? action.userAuthInfo : this.userAuthInfo();
      if (!userAuthInfo) return;
      const appName = this.appName();
      const child = 'app' in action ? action.app : undefined;
      this.storedLogin.write(child ?? appName, userAuthInfo, child && appName);
      this.tokenBackup.save();
    },
  );

  readonly updateUserAuthInfo$ = createSideEffect(
    [AuthInterceptorActions.refreshTokenSuccess, AuthenticationApiActions.verifyEmailAddressSuccess],
    (action) => {
      const userAuthInfo = this.userAuthInfo();
      if (userAuthInfo) this.storedLogin.update(this.appName(), userAuthInfo, 'basicAuth' in action ? 'auth' : 'user');
      this.tokenBackup.save();
    },
  );

  /**
   * Single sign-on stores the login before the user has entered the second factor. Updates the stored login afterwards,
   * so that a reload doesn't ask for the second factor again.
   */
  readonly updateStoredMfaStatus$ = createSideEffect(
    [AuthenticationApiActions.mfaCalibrateSuccess, AuthenticationApiActions.mfaValidateSuccess],
    () => {
      const userAuthInfo = this.userAuthInfo();
      if (userAuthInfo) this.storedLogin.update(this.appName(), userAuthInfo, 'meta');
    },
  );

  /**
   * Saves the backup again, because it also contains the sign-in to the presence database. The app signs in there only
   * after its own login.
   */
  readonly backUpPresenceSignIn$ = createSideEffect(
    [RealtimeApiActions.initialiseFirebaseSuccess, RealtimeApiActions.refreshFirebaseSuccess],
    () => this.tokenBackup.save(),
  );

  readonly clearUserAuthInfo$ = createSideEffect(
    [
      AuthenticationActions.logout,
      AuthenticationApiActions.initialiseAuthenticationFailure,
      AuthInterceptorActions.refreshTokenFailure,
    ],
    (action) => {
      const appName = this.appName();
      const login = this.endedLogin();
      // Another tab may have stored another user's login, which this tab must not end.
      if (this.storedLogin.belongsToOtherUser(appName, login)) return;
      this.tokenBackup.save({ hasEnded: true });
      if ('error' in action) {
        // Also removes the rejected login from the event's portal, which would otherwise pass it on to the event again.
        const portal = this.portals.getPortalConfigForApp(appName)?.portal;
        for (const name of portal ? [appName, portal] : [appName]) {
          this.storedLogin.removeRejected(name, login);
        }
      } else this.storedLogin.remove(appName, action.staysInPortal);
      this.storage.removeFromStorage(AUTH_STORAGE_KEYS.mfaDismissed(appName));
    },
  );

  /**
   * Removes the login that single sign-on stored before the login was complete. Keeps a login that another tab has
   * stored since.
   */
  readonly clearUnfinishedLogin$ = createSideEffect([AuthenticationActions.giveUpLogin], () => {
    const appName = this.appName();
    const stored = this.storedLogin.read(appName);
    if (!stored || stored.auth.token !== this.endedLogin()?.auth.token) return;
    this.storedLogin.remove(appName, true);
    this.storage.removeFromStorage(AUTH_STORAGE_KEYS.mfaDismissed(appName));
    this.tokenBackup.save({ hasEnded: true });
  });

  readonly persistLoginAwaitingCode$ = createSideEffect([AuthenticationApiActions.mfaSendEmailSuccess], () => {
    const userAuthInfo = this.userAuthInfo();
    if (userAuthInfo?.meta.mfa_required) loginAwaitingCode(this.appName()).write(userAuthInfo);
  });

  readonly clearLoginAwaitingCode$ = createSideEffect(
    [
      AuthenticationActions.logout,
      AuthenticationActions.giveUpLogin,
      AuthenticationApiActions.exchangeAuthTokenSuccess,
      AuthenticationApiActions.mfaValidateSuccess,
      AuthInterceptorActions.refreshTokenFailure,
    ],
    () => loginAwaitingCode(this.appName()).remove(),
  );

  readonly persistRedirectUrl$ = createSideEffect(
    [
      AuthenticationActions.setRedirectUrl,
      AuthenticationApiActions.loginGetTokenSuccess,
      AuthenticationApiActions.loginOfAnotherSuccess,
    ],
    () => {
      const record = redirectUrlStorage(this.appName());
      const redirectUrl = this.redirectUrl();
      if (redirectUrl) record.write({ redirectUrl, askedBy: this.askedBy() } satisfies StoredRedirectUrl);
      else record.remove();
    },
  );

  /**
   * Stores the last user of this browser tab, but only after the server has accepted the login. An expired stored login
   * may be that of another tab's user.
   */
  readonly persistLastUser$ = createSideEffect(
    [AuthenticationApiActions.initialiseAuthenticationSuccess, AuthenticationApiActions.loginSuccess],
    () => {
      const username = this.userAuthInfo()?.user.username;
      if (username) lastUsernameStorage(this.appName()).write(username);
    },
  );

  readonly persistPasscodeTokens$ = createSideEffect([AuthenticationApiActions.submitPasscodeSuccess], ({ appName }) =>
    this.storage.setStorageItem(PASSCODES_KEY, { ...this.readPasscodes(), [appName]: true }),
  );

  /**
   * Tabs that open simultaneously on a first visit each generate a token. All tabs then use the token that was stored
   * last.
   */
  readonly syncAnonymousToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.initialisePersistedAuthDataSuccess),
      switchMap(() => this.storage.watch(ANONYMOUS_TOKEN_KEY)),
      map((stored) => (typeof stored === 'string' && stored) || this.anonymousTokens.generateToken()),
      filter((anonymousToken) => anonymousToken !== this.anonymousToken()),
      map((anonymousToken) => AuthenticationActions.setAnonymousToken({ anonymousToken })),
    ),
  );

  readonly persistAnonToken$ = createSideEffect([AuthenticationActions.setAnonymousToken], ({ anonymousToken }) =>
    this.storage.setStorageItem(ANONYMOUS_TOKEN_KEY, anonymousToken),
  );

  readonly persistMfaDismissal$ = createSideEffect(
    [AuthenticationActions.mfaDismissPrompt, AuthenticationApiActions.exchangeAuthTokenSuccess],
    (action) => {
      const forever = 'askAgain' in action && !action.askAgain;
      const keyFor = forever ? AUTH_STORAGE_KEYS.mfaDismissedForever : AUTH_STORAGE_KEYS.mfaDismissed;
      this.storage.setStorageItem(keyFor(this.appName()), true);
    },
  );

  readonly persistOtpSignature$ = createSideEffect(
    [
      AuthenticationActions.mfaSetOtpSignature,
      AuthenticationApiActions.mfaCalibrateSuccess,
      AuthenticationApiActions.mfaValidateSuccess,
      AuthenticationApiActions.exchangeAuthTokenSuccess,
    ],
    ({ otpSignature }) => {
      if (!otpSignature) return;
      const record: StoredOtpSignature = { otp_signature: otpSignature, api_url: environment.API_URL };
      this.storage.setStorageItem(AUTH_STORAGE_KEYS.otpSignature(this.appName()), record);
    },
  );

  private readPersistedAuthData(appName: string) {
    const { mfaDismissed, mfaDismissedForever } = AUTH_STORAGE_KEYS;
    const portal = this.portals.getPortalConfigForApp(appName)?.portal || appName;
    const read = (key: string) => this.storage.getFromStorage(key);
    const anonymousToken = read(ANONYMOUS_TOKEN_KEY);
    const dismissalKeys = [portal, appName].flatMap((name) => [mfaDismissed(name), mfaDismissedForever(name)]);
    const awaitingCode = loginAwaitingCode(appName);
    // Removes a login that awaits a code, unless the requested page needs no login, such as the login page. On any
    // other page of a public event, the unfinished login would block access.
    if (!isPublicOrOutsideEvents(this.requestedUrl())) awaitingCode.remove();
    return {
      appName,
      userAuthInfo: this.storedLogin.read(appName) ?? (awaitingCode.read() as UserAuthInfo | undefined),
      hasDismissedMfa: dismissalKeys.some(read),
      otpSignature: findOtpSignature(read, environment.API_URL, appName, portal),
      passcodeTokens: this.readPasscodes(),
      anonymousToken: typeof anonymousToken === 'string' ? anonymousToken : undefined,
      ...(redirectUrlStorage(appName).read() as StoredRedirectUrl | undefined),
    };
  }

  private readPasscodes(): PasscodeTokens | undefined {
    const stored = this.storage.getFromStorage(PASSCODES_KEY);
    return typeof stored === 'object' ? (stored as PasscodeTokens) : undefined;
  }
}

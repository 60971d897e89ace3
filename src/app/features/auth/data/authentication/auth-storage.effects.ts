import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreActions, AppCoreApiActions } from '@core/app-core/app-core.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { PasscodeTokens } from '@core/authentication/authentication.model';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { isGivenBy } from '@core/authentication/given-by';
import { lastUser } from '@core/authentication/last-user';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { PortalService } from '@core/portal/portal.service';
import { tabRecord } from '@core/scripts/tab-record';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import { StorageService } from '@core/storage/storage.service';
import { doOn } from '@core/store/do-on';
import { environment } from '@environments/environment';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, switchMap, take, tap } from 'rxjs';
import { AnonymousTokenService } from './anonymous-token.service';
import { TokenBackupService } from './token-backup.service';

const PASSCODES_KEY = 'passcodeToken';
const ANONYMOUS_TOKEN_KEY = 'anon-token';

/** The page that a visitor asked for, kept in the tab: after single sign-on, for example, the app starts again. */
const pageAskedFor = (appName: string) => tabRecord(`${appName}-page-asked-for`);

interface PageAskedFor {
  redirectUrl: string;
  askedBy?: string;
}

/** Proves that this device has passed the second factor. Like the login, it goes only to the server that gave it. */
interface StoredSignature {
  otp_signature: string;
  api_url: string;
}

/** Reads what the device has stored of a login when an event opens, and stores what changes. */
@Injectable()
export class AuthStorageEffects {
  private readonly actions$ = inject(Actions);
  private readonly anonymousTokens = inject(AnonymousTokenService);
  private readonly appName = injectAppName();
  private readonly backup = inject(TokenBackupService);
  private readonly portals = inject(PortalService);
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly store = inject(Store);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  /** The last login that the store held. By the time that a logout arrives here, the store has none any more. */
  private readonly lastLogin = toSignal(
    this.store.select(AuthenticationSelectors.selectUserAuthInfo).pipe(filter((login) => login !== undefined)),
  );
  private readonly redirectUrl = this.store.selectSignal(AuthenticationSelectors.selectRedirectUrl);
  private readonly askedBy = this.store.selectSignal(AuthenticationSelectors.selectAskedBy);
  private readonly passcodeTokens = this.store.selectSignal(AuthenticationSelectors.selectPasscodeTokens);

  readonly initialisePersistedAuthData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseApp),
      switchMap(({ appName }) =>
        this.actions$.pipe(
          ofType(AppCoreApiActions.loadAppSettingsSuccess),
          take(1),
          map(() => AuthenticationActions.initialisePersistedAuthDataSuccess(this.readDevice(appName))),
        ),
      ),
    ),
  );

  readonly persistUserAuthInfo$ = doOn(
    [
      AuthenticationActions.completed,
      AuthenticationActions.setUserAuthInfo,
      AuthenticationApiActions.exchangeAuthTokenSuccess,
    ],
    (action) => {
      const userAuthInfo = 'userAuthInfo' in action ? action.userAuthInfo : this.userAuthInfo();
      if (!userAuthInfo) return;
      const appName = this.appName();
      const child = 'app' in action && action.app !== appName ? action.app : undefined;
      this.storedLogin.write(child ?? appName, userAuthInfo, child && appName);
      void this.backup.save();
    },
  );

  readonly updateUserAuthInfo$ = doOn(
    [AuthInterceptorActions.refreshTokenSuccess, AuthenticationApiActions.verifyEmailAddressSuccess],
    () => {
      const userAuthInfo = this.userAuthInfo();
      if (userAuthInfo) this.storedLogin.update(this.appName(), userAuthInfo);
      void this.backup.save();
    },
  );

  readonly clearUserAuthInfo$ = doOn(
    [
      AuthenticationActions.logout,
      AuthenticationApiActions.initialiseAuthenticationFailure,
      AuthInterceptorActions.refreshTokenFailure,
    ],
    (action) => {
      void this.backup.clear();
      const appName = this.appName();
      const login = this.lastLogin();
      if (this.storedLogin.isOfAnother(appName, login)) return;
      if ('error' in action) {
        // If the login came from a portal, that has the refused one too, and would only hand it out again.
        const portal = this.portals.getPortalConfigForApp(appName)?.portal;
        for (const name of portal ? [appName, portal] : [appName]) {
          this.storedLogin.removeRefused(name, login);
        }
      } else this.storedLogin.remove(appName, action.staysInPortal);
      this.storage.clear(AUTH_STORAGE_KEYS.mfaDismissed(appName));
    },
  );

  readonly keepPageAskedFor$ = doOn(
    [
      AuthenticationActions.setRedirectUrl,
      AuthenticationApiActions.loginGetTokenSuccess,
      AuthenticationApiActions.loginOfAnotherSuccess,
    ],
    () => {
      const record = pageAskedFor(this.appName());
      const redirectUrl = this.redirectUrl();
      if (redirectUrl) record.write({ redirectUrl, askedBy: this.askedBy() } satisfies PageAskedFor);
      else record.remove();
    },
  );

  readonly keepLastUser$ = createEffect(
    () =>
      this.store.select(AuthenticationSelectors.selectUser).pipe(
        filter((user) => user !== undefined),
        tap(({ username }) => lastUser(this.appName()).write(username)),
      ),
    { dispatch: false },
  );

  readonly persistPasscodeTokens$ = doOn([AuthenticationApiActions.submitPasscodeSuccess], () =>
    this.storage.put(PASSCODES_KEY, this.passcodeTokens()),
  );

  readonly generateAnonymousToken$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.initialisePersistedAuthDataSuccess),
      filter(({ anonymousToken }) => !anonymousToken),
      map(() => AuthenticationActions.setAnonymousToken({ anonymousToken: this.anonymousTokens.generateToken() })),
    ),
  );

  readonly persistAnonToken$ = doOn([AuthenticationActions.setAnonymousToken], ({ anonymousToken }) =>
    this.storage.put(ANONYMOUS_TOKEN_KEY, anonymousToken),
  );

  readonly persistMfaDismissal$ = doOn(
    [AuthenticationActions.mfaDismissPrompt, AuthenticationApiActions.exchangeAuthTokenSuccess],
    (action) => {
      const forever = 'askAgain' in action && !action.askAgain;
      const keyFor = forever ? AUTH_STORAGE_KEYS.mfaDismissedForever : AUTH_STORAGE_KEYS.mfaDismissed;
      this.storage.put(keyFor(this.appName()), true);
    },
  );

  readonly persistOtpSignature$ = doOn(
    [
      AuthenticationActions.mfaSetOtpSignature,
      AuthenticationApiActions.mfaCalibrateSuccess,
      AuthenticationApiActions.mfaValidateSuccess,
      AuthenticationApiActions.exchangeAuthTokenSuccess,
    ],
    ({ otpSignature }) => {
      if (!otpSignature) return;
      const record: StoredSignature = { otp_signature: otpSignature, api_url: environment.API_URL };
      this.storage.put(AUTH_STORAGE_KEYS.otpSignature(this.appName()), record);
    },
  );

  private readDevice(appName: string) {
    const { mfaDismissed, mfaDismissedForever, otpSignature } = AUTH_STORAGE_KEYS;
    const portal = this.portals.getPortalConfigForApp(appName)?.portal || appName;
    const dismissalKeys = [portal, appName].flatMap((name) => [mfaDismissed(name), mfaDismissedForever(name)]);
    const passcodes = this.storage.get(PASSCODES_KEY);
    return {
      appName,
      userAuthInfo: this.storedLogin.read(appName),
      hasDismissedMfa: dismissalKeys.some((key) => this.storage.get(key)),
      otpSignature: this.readSignature(otpSignature(portal)) ?? this.readSignature(otpSignature(appName)),
      passcodeTokens: typeof passcodes === 'object' ? (passcodes as PasscodeTokens) : undefined,
      anonymousToken: this.readText(ANONYMOUS_TOKEN_KEY),
      ...(pageAskedFor(appName).read() as PageAskedFor | undefined),
    };
  }

  private readSignature(key: string): string | undefined {
    const record = this.storage.get(key);
    // Earlier versions stored the signature alone, as a text.
    if (typeof record !== 'object') return this.readText(key);
    const { otp_signature, api_url } = record as Partial<StoredSignature>;
    return isGivenBy(environment.API_URL, { api_url }) ? otp_signature : undefined;
  }

  private readText(key: string): string | undefined {
    const value = this.storage.get(key);
    return typeof value === 'string' ? value : undefined;
  }
}

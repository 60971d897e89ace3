import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { StoredLoginService } from '@core/authentication/stored-login.service';
import { withoutSecrets } from '@core/authentication/without-secrets';
import { WindowToken } from '@core/device/browser/window.token';
import { DeviceService } from '@core/device/native/device.service';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { isOutsideEvents } from '@core/routing/path-segments';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { routerNavigatedAction } from '@ngrx/router-store';
import { Store } from '@ngrx/store';
import { filter, map, merge, tap } from 'rxjs';

/** Applies a login or logout in one browser tab to all others. */
@Injectable()
export class DeviceLoginEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly device = inject(DeviceService);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly store = inject(Store);
  private readonly window = inject(WindowToken);
  private readonly endedLogin = this.store.selectSignal(AuthenticationSelectors.selectEndedLogin);
  private readonly initialising = this.store.selectSignal(AppCoreSelectors.selectAppInitialising);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  /**
   * A login with a password is stored on the device only after its person has loaded. So without a person, a missing
   * stored login doesn't mean that the user has logged out.
   */
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  private readonly loginMayHaveChanged$ = merge(
    this.actions$.pipe(ofType(routerNavigatedAction)),
    this.storage.changesInOtherTab$,
  );

  readonly endLogin$ = createEffect(() =>
    this.loginMayHaveChanged$.pipe(
      filter(() => !!this.person() && this.hasLoginEndedElsewhere()),
      map(() => AuthenticationActions.logout()),
    ),
  );

  /**
   * If this tab has no login, reloads its page after a login in another tab. That login then applies to this tab too.
   */
  readonly adoptLogin$ = createEffect(
    () =>
      this.loginMayHaveChanged$.pipe(
        filter(() => !this.person() && !this.initialising() && this.hasLoginBegunElsewhere()),
        tap(() => this.window.location.reload()),
      ),
    { dispatch: false },
  );

  readonly addServerUrl$ = createSideEffect([AppCoreActions.initialiseAppSuccess], () => {
    if (this.person()) this.storedLogin.addServerUrl(this.appName());
  });

  private hasLoginBegunElsewhere(): boolean {
    const { url } = this.router;
    // Don't reload a page that was opened from an e-mail, because the link works only once. Pages outside of events
    // need no login.
    if (isOutsideEvents(url) || withoutSecrets(url) !== url) return false;
    const stored = this.storedLogin.read(this.appName());
    // Ignores this tab's own login, which single sign-on stores before the login is complete. It may still await a
    // passcode, or have failed.
    const ownLogins = [this.userAuthInfo(), this.endedLogin()];
    // Ignores another tab's login until the user has entered the second factor there.
    return !!stored && !stored.meta.mfa_required && ownLogins.every((login) => login?.auth.token !== stored.auth.token);
  }

  private hasLoginEndedElsewhere(): boolean {
    const appName = this.appName();
    if (this.storedLogin.read(appName)) return this.storedLogin.belongsToOtherUser(appName, this.userAuthInfo());
    // A native app has no other tab in which the login could have ended, so the phone has cleared the storage. The
    // login is restored when the app starts again.
    if (this.device.isNative()) return false;
    // The stored login is also missing after the server has rejected it. In that case, this tab keeps its page and its
    // drafts, because the user may log in again.
    return !this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
  }
}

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

/** Applies a login or logout in one tab to all other tabs. */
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
   * Logins are stored on the device only once their person has loaded. Until then, a missing record doesn't mean a
   * logout.
   */
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  private readonly loginMayHaveChanged$ = merge(
    this.actions$.pipe(ofType(routerNavigatedAction)),
    this.storage.changedInOtherTab$,
  );

  readonly endLogin$ = createEffect(() =>
    this.loginMayHaveChanged$.pipe(
      filter(() => !!this.person() && this.hasEndedElsewhere()),
      map(() => AuthenticationActions.logout()),
    ),
  );

  /** Reloads a login page, or a visitor's page, after a login in another tab, which then applies here too. */
  readonly adoptLogin$ = createEffect(
    () =>
      this.loginMayHaveChanged$.pipe(
        filter(() => !this.person() && !this.initialising() && this.hasBegunElsewhere()),
        tap(() => this.window.location.reload()),
      ),
    { dispatch: false },
  );

  readonly addServerUrl$ = createSideEffect([AppCoreActions.initialiseAppSuccess], () => {
    if (this.person()) this.storedLogin.addServerUrl(this.appName());
  });

  private hasBegunElsewhere(): boolean {
    const { url } = this.router;
    // Don't reload a page that was opened from an e-mail, since the link works only once. Pages outside of events need
    // no login.
    if (isOutsideEvents(url) || withoutSecrets(url) !== url) return false;
    const stored = this.storedLogin.read(this.appName());
    // Single sign-on stores this tab's login before it is complete. It may still await a passcode, or have failed.
    const ownLogins = [this.userAuthInfo(), this.endedLogin()];
    // Wait while the other tab still has to enter its second factor.
    return !!stored && !stored.meta.mfa_required && ownLogins.every((login) => login?.auth.token !== stored.auth.token);
  }

  private hasEndedElsewhere(): boolean {
    const appName = this.appName();
    if (this.storedLogin.read(appName)) return this.storedLogin.belongsToOtherUser(appName, this.userAuthInfo());
    // A native app has no other tabs, so the phone has cleared the storage. The next start restores the login.
    if (this.device.isNative()) return false;
    // A login that the server has rejected is missing too, but its user may log in again. Until then, this tab keeps
    // its page and its drafts.
    return !this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
  }
}

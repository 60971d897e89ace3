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

/** Tabs share the device's login: what begins or ends it in one does so in all. */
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
  /** A login is stored on the device only once its person is known. Until then, a missing record is no logout. */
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

  /** A login page, or a visitor's, starts again with the login that another tab has made. */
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
    // The link in an e-mail works once, so its page must not start again. Outside of events, no login is wanted.
    if (isOutsideEvents(url) || withoutSecrets(url) !== url) return false;
    const stored = this.storedLogin.read(this.appName());
    // Single sign-on stores the login of this tab before it is complete. It may still wait for a passcode, or have failed.
    const ownLogins = [this.userAuthInfo(), this.endedLogin()];
    // While another tab is asked for the second factor, this one is left alone.
    return !!stored && !stored.meta.mfa_required && ownLogins.every((login) => login?.auth.token !== stored.auth.token);
  }

  private hasEndedElsewhere(): boolean {
    const appName = this.appName();
    if (this.storedLogin.read(appName)) return this.storedLogin.belongsToOtherUser(appName, this.userAuthInfo());
    // The app from the store has no other tab. There, the phone has cleared the storage, and the next start restores it.
    if (this.device.isNative()) return false;
    // After a refusal by the server the login is missing too, but its user may log in again. Until they do, this tab
    // keeps its page and what is typed there.
    return !this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRejected(appName));
  }
}

import { DOCUMENT, inject, Injectable } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, fromEvent, map, merge, tap } from 'rxjs';
import { AppCoreActions } from '../app-core/app-core.actions';
import { injectAppName } from '../app-core/current-app-name';
import { AUTH_STORAGE_KEYS } from '../storage/auth-storage-keys';
import { StorageService } from '../storage/storage.service';
import { WindowToken } from '../window/window.token';
import { AuthenticationActions } from './authentication.actions';
import { AuthenticationSelectors } from './authentication.selectors';
import { StoredLoginService } from './stored-login.service';

/** Tabs share the device's login: a logout in one ends it in all, and so does somebody else's login. */
@Injectable()
export class DeviceLoginEffects {
  private readonly appName = injectAppName();
  private readonly storage = inject(StorageService);
  private readonly storedLogin = inject(StoredLoginService);
  private readonly store = inject(Store);
  private readonly window = inject(WindowToken);
  private readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  /** A login is stored on the device only once its person is known. Until then, a missing record is no logout. */
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  private readonly started$ = inject(Actions).pipe(
    ofType(AppCoreActions.initialiseAppSuccess),
    filter(() => !!this.person()),
  );

  readonly endLogin$ = createEffect(() =>
    merge(
      this.started$,
      fromEvent(this.window, 'storage'),
      // The "storage" event reaches neither a tab that the device has put to sleep nor a page that "Back" brings to
      // life again. So these look at the record once they are seen.
      fromEvent(inject(DOCUMENT), 'visibilitychange'),
      fromEvent(this.window, 'pageshow'),
    ).pipe(
      filter(() => !!this.person() && this.hasEndedElsewhere()),
      map(() => AuthenticationActions.logout()),
    ),
  );

  readonly noteServer$ = createEffect(
    () => this.started$.pipe(tap(() => this.storedLogin.noteServer(this.appName()))),
    { dispatch: false },
  );

  private hasEndedElsewhere(): boolean {
    const appName = this.appName();
    if (this.storedLogin.read(appName)) return this.storedLogin.isOfAnother(appName, this.userAuthInfo());
    // After a refusal by the server the login is missing too, but its user may log in again. Until they do, this tab
    // keeps its page and what is typed there.
    return !this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRefused(appName));
  }
}

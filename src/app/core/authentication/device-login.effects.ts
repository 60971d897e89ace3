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
  /** Until it has its person, a login is not on the device. */
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  private readonly started$ = inject(Actions).pipe(
    ofType(AppCoreActions.initialiseAppSuccess),
    filter(() => !!this.person()),
  );

  readonly endLogin$ = createEffect(() =>
    merge(
      this.started$,
      fromEvent(this.window, 'storage'),
      // A tab that the device has put to sleep is not told, nor is a page that "Back" brings to life again.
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
    // One that the server has refused may be made again. Till then this tab keeps its page and what is typed there.
    return !this.storage.getFromStorage(AUTH_STORAGE_KEYS.loginRefused(appName));
  }
}

import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { DeviceService } from '@core/native/device.service';
import { AUTH_STORAGE_KEYS } from '@core/storage/auth-storage-keys';
import { StorageService } from '@core/storage/storage.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, tap, withLatestFrom } from 'rxjs';
import { urlInsideEvent } from '../login/redirect-target';

/** A browser leaves the app for the identity provider, so the page first asked for waits on the device. */
@Injectable()
export class SsoReturnEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly device = inject(DeviceService);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);

  readonly keepTarget$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.ssoOpenLogin),
        filter(() => !this.device.isNative()),
        withLatestFrom(this.authentication.getRedirectUrl()),
        tap(([, remembered]) => {
          const target = this.router.parseUrl(this.router.url).queryParamMap.get('redirect') || remembered;
          if (target) this.storage.put(AUTH_STORAGE_KEYS.ssoTarget(this.appName()), target);
        }),
      ),
    { dispatch: false },
  );

  readonly openTarget$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AuthenticationActions.ssoHasSettled),
        withLatestFrom(this.authentication.isAuthenticated()),
        tap(([, isAuthenticated]) => {
          const key = AUTH_STORAGE_KEYS.ssoTarget(this.appName());
          const target = this.storage.get(key);
          const url = typeof target === 'string' && urlInsideEvent(target, this.appName());
          this.storage.clear(key);
          if (url && isAuthenticated) void this.router.navigateByUrl(url, { replaceUrl: true });
        }),
      ),
    { dispatch: false },
  );
}

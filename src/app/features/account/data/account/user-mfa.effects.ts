import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readLatest } from '@core/loading/read-latest';
import { toastFailures } from '@core/notifications/toast-failures';
import { ToastService } from '@core/notifications/toast.service';
import { filterNotNull } from '@core/streams/filter-not-null';
import { MfaApiService } from '@features/auth/data/mfa-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, concatMap, exhaustMap, filter, map, of, takeUntil, tap } from 'rxjs';
import { UserMfaActions } from './user-account.actions';
import { UserMfaService } from './user-mfa.service';

@Injectable()
export class UserMfaEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MfaApiService);
  private readonly appName = injectAppName();
  private readonly dialogs = inject(UserMfaService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toast = inject(ToastService);

  /** Names that are not stored yet, by device: after a failure the dialog offers them again. */
  private readonly unsavedNames = new Map<number, string>();

  readonly fetchDevices$ = createEffect(() =>
    readLatest({
      on: [UserMfaActions.createComponent],
      until: LOGIN_ENDED,
      read: (_, appName) =>
        this.api.getDevices(appName).pipe(map((devices) => UserMfaActions.fetchDevicesSuccess({ devices }))),
      failure: UserMfaActions.fetchDevicesFailure,
    }),
  );

  readonly addDevice$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.addDevice),
      exhaustMap(() => this.dialogs.showDeviceSetupDialog().pipe(takeUntil(this.loginEnded$))),
      filterNotNull(),
      map((calibratedDevice) => UserMfaActions.verifyDeviceSuccess({ calibratedDevice })),
    ),
  );

  readonly openEditDeviceModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.openEditDeviceModal),
      exhaustMap(({ device }) =>
        this.dialogs
          .openEditDeviceModal({ ...device, device_name: this.unsavedNames.get(device.id) ?? device.device_name })
          .pipe(
            filter(Boolean),
            tap((name) => this.unsavedNames.set(device.id, name)),
            map((device_name) => UserMfaActions.updateDevice({ deviceId: device.id, device: { device_name } })),
            takeUntil(this.loginEnded$),
          ),
      ),
    ),
  );

  readonly updateDevice$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.updateDevice),
      concatMap(({ deviceId, device: patch }) =>
        this.api.updateDevice(this.appName(), deviceId, patch).pipe(
          tap(() => this.unsavedNames.delete(deviceId)),
          tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_SUCCESS')),
          map((device) => UserMfaActions.updateDeviceSuccess({ device })),
          catchError((error: unknown) => of(UserMfaActions.updateDeviceFailure({ error }))),
        ),
      ),
    ),
  );

  readonly askToDeleteDevice$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.deleteDevice),
      exhaustMap(({ deviceId }) =>
        this.dialogs.openDeleteConfirmationModal().pipe(
          map(() => UserMfaActions.confirmDeleteDevice({ deviceId })),
          takeUntil(this.loginEnded$),
        ),
      ),
    ),
  );

  readonly deleteDevice$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.confirmDeleteDevice),
      concatMap(({ deviceId }) =>
        this.api.deleteDevice(this.appName(), deviceId).pipe(
          tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_DELETE_SUCCESS')),
          map(() => UserMfaActions.deleteDeviceSuccess({ deviceId })),
          catchError((error: unknown) => of(UserMfaActions.deleteDeviceFailure({ error }))),
        ),
      ),
    ),
  );

  readonly failureToast$ = toastFailures(UserMfaActions.updateDeviceFailure, UserMfaActions.deleteDeviceFailure);
}

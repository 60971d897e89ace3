import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { filterNotNull } from '@core/streams/filter-not-null';
import { write } from '@core/writing/write';
import { MfaApiService } from '@features/auth/data/mfa-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import { UserMfaActions } from './user-account.actions';
import { UserMfaService } from './user-mfa.service';

@Injectable()
export class UserMfaEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MfaApiService);
  private readonly dialogs = inject(UserMfaService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toast = inject(ToastService);

  /** Names that are not stored yet, by device: after a failure the dialog offers them again. */
  private readonly unsavedNames = injectPersonalMap<number, string>('device names');

  readonly fetchDevices$ = createEffect(() =>
    readLatest({
      on: [UserMfaActions.createComponent],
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
            map((device_name) => UserMfaActions.updateDevice({ deviceId: device.id, device: { device_name } })),
            takeUntil(this.loginEnded$),
          ),
      ),
    ),
  );

  readonly updateDevice$ = createEffect(() =>
    write({
      on: [UserMfaActions.updateDevice],
      key: ({ deviceId }) => deviceId,
      inTurn: 'if changed',
      send: ({ deviceId, device: patch }, appName) => {
        this.unsavedNames.set(deviceId, patch.device_name);
        return this.api.updateDevice(appName, deviceId, patch).pipe(
          tap(() => this.unsavedNames.delete(deviceId)),
          tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_SUCCESS')),
          map((device) => UserMfaActions.updateDeviceSuccess({ device })),
        );
      },
      failure: UserMfaActions.updateDeviceFailure,
    }),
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
    write({
      on: [UserMfaActions.confirmDeleteDevice],
      key: ({ deviceId }) => deviceId,
      send: ({ deviceId }, appName) =>
        this.api.deleteDevice(appName, deviceId).pipe(
          tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_DELETE_SUCCESS')),
          map(() => UserMfaActions.deleteDeviceSuccess({ deviceId })),
        ),
      failure: UserMfaActions.deleteDeviceFailure,
    }),
  );
}

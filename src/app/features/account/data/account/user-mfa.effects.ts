import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { MfaDevice } from '@core/authentication/mfa.model';
import { injectDrafts } from '@core/data/drafts/drafts';
import { joinInLine } from '@core/data/drafts/merge-changes';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { MfaApiService } from '@features/auth/data/mfa-api.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import { UserMfaActions } from './user-account.actions';
import { UserMfaService } from './user-mfa.service';

const nameContentOf = ({ device_name }: MfaDevice) => ({ device_name });

@Injectable()
export class UserMfaEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(MfaApiService);
  private readonly dialogs = inject(UserMfaService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toast = inject(ToastService);
  private readonly nameDrafts = injectDrafts<Pick<MfaDevice, 'device_name'>>('device names', joinInLine);

  readonly fetchDevices$ = createEffect(() =>
    readLive({
      on: [UserMfaActions.createComponent],
      until: [UserMfaActions.destroyComponent],
      isUnannounced: true,
      read: (_, appName) =>
        this.api.writes
          .readUpToDate(this.api.getDevices(appName))
          .pipe(map((devices) => UserMfaActions.fetchDevicesSuccess({ devices }))),
      failure: UserMfaActions.fetchDevicesFailure,
    }),
  );

  /**
   * Only opens the setup dialog. The dialog itself dispatches `verifyDeviceSuccess`, even if the user closes it before
   * the server responds.
   */
  readonly addDevice$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(UserMfaActions.addDevice),
        exhaustMap(() => this.dialogs.showDeviceSetupDialog().pipe(takeUntil(this.loginEnded$))),
      ),
    { dispatch: false },
  );

  readonly openEditDeviceModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(UserMfaActions.openEditDeviceModal),
      exhaustMap(({ device }) => {
        const { id } = device;
        const saveDraft = (device_name?: string) =>
          device_name ? this.nameDrafts.set(id, { device_name }, nameContentOf(device)) : this.nameDrafts.delete(id);
        return this.dialogs
          .openEditDeviceModal(this.nameDrafts.rebase(id, nameContentOf(device)).device_name, saveDraft)
          .pipe(
            filter(Boolean),
            map((device_name) => UserMfaActions.updateDevice({ deviceId: id, device: { device_name } })),
            takeUntil(this.loginEnded$),
          );
      }),
    ),
  );

  readonly updateDevice$ = createEffect(() =>
    write({
      on: [UserMfaActions.updateDevice],
      key: ({ deviceId }) => deviceId,
      enqueue: 'if changed',
      queue: this.api.writes,
      send: ({ deviceId }, appName) =>
        this.nameDrafts
          .save(deviceId, {
            read: () => this.api.getDevices(appName).pipe(map((devices) => devices.find(({ id }) => id === deviceId))),
            contentOf: nameContentOf,
            send: (name) => this.api.updateDevice(appName, deviceId, name),
          })
          .pipe(
            tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_SUCCESS')),
            map((device) => UserMfaActions.updateDeviceSuccess({ device })),
          ),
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
          tap(() => this.nameDrafts.delete(deviceId)),
          tap(() => this.toast.success('ACCOUNT_SETTINGS_VERIFICATION_DELETE_SUCCESS')),
          map(() => UserMfaActions.deleteDeviceSuccess({ deviceId })),
        ),
      failure: UserMfaActions.deleteDeviceFailure,
    }),
  );
}

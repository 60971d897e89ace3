import type { MfaDevice } from '@core/authentication/mfa.model';
import { combineReducers, createFeature, createReducer, on } from '@ngrx/store';
import { UserMfaActions } from './user-account.actions';

interface MfaState {
  initialising: boolean;
  /** Absent until loaded. Empty if the user has no devices. */
  devices?: MfaDevice[];
}

const initialState: MfaState = { initialising: false };

const mfa = createReducer(
  initialState,
  on(UserMfaActions.createComponent, (state) => ({ ...state, initialising: true })),
  on(UserMfaActions.fetchDevicesSuccess, (_, { devices }) => ({ initialising: false, devices })),
  on(UserMfaActions.fetchDevicesFailure, ({ devices }) => ({
    initialising: false,
    devices: devices?.length ? devices : undefined,
  })),
  on(UserMfaActions.verifyDeviceSuccess, (state, { calibratedDevice }) => ({
    ...state,
    devices: [calibratedDevice, ...(state.devices ?? []).filter(({ id }) => id !== calibratedDevice.id)],
  })),
  on(UserMfaActions.updateDeviceSuccess, (state, { device }) => ({
    ...state,
    devices: state.devices?.map((current) => (current.id === device.id ? device : current)),
  })),
  on(UserMfaActions.deleteDeviceSuccess, (state, { deviceId }) => ({
    ...state,
    devices: state.devices?.filter(({ id }) => id !== deviceId),
  })),
);

const reducer = combineReducers({ mfa });

export const userAccountFeature = createFeature({ name: 'userAccount', reducer });

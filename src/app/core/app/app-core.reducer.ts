import { createFeature, createReducer, on } from '@ngrx/store';
import { AppCoreActions, AppCoreApiActions } from './app-core.actions';
import type { AppSettings } from './app-settings.model';

interface AppCoreState {
  appInitialising: boolean;
  /** The event has failed to open, and a retry may be pending. */
  appStalled: boolean;
  appName: string | undefined;
  appSettings: AppSettings | undefined;
  oneSignalUserId: string | null | undefined;
}

const initialState: AppCoreState = {
  appInitialising: true,
  appStalled: false,
  appName: undefined,
  appSettings: undefined,
  oneSignalUserId: undefined,
};

export const appCoreFeature = createFeature({
  name: 'appCore',
  reducer: createReducer(
    initialState,
    on(AppCoreActions.initialiseApp, (_, { appName }) => ({ ...initialState, appName })),
    on(AppCoreActions.initialiseAppSuccess, (state) => ({ ...state, appInitialising: false, appStalled: false })),
    on(AppCoreActions.initialiseAppFailure, (state) => ({ ...state, appStalled: true })),
    // Keeps the event's name, because a pending token renewal stores the new tokens under this name.
    on(AppCoreActions.abandonStart, ({ appName }) => ({
      ...initialState,
      appName,
      appInitialising: false,
      appStalled: true,
    })),
    on(AppCoreActions.setAppName, (state, { appName }) => ({ ...state, appName })),
    on(AppCoreActions.initialisePushNotificationsSuccess, (state, { osUserId }) => ({
      ...state,
      oneSignalUserId: osUserId,
    })),
    on(AppCoreApiActions.loadAppSettingsSuccess, (state, { appSettings }) => ({ ...state, appSettings })),
  ),
});

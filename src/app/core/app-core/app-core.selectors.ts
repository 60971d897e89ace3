import { appCoreFeature } from './app-core.reducer';

const { selectAppInitialising, selectAppName, selectAppSettings, selectAppStalled, selectOneSignalUserId } =
  appCoreFeature;

export const AppCoreSelectors = {
  selectAppInitialising,
  selectAppName,
  selectAppSettings,
  selectAppStalled,
  selectOneSignalUserId,
};

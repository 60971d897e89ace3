import { appCoreFeature } from './app-core.reducer';

const { selectAppInitialising, selectAppName, selectAppSettings, selectOneSignalUserId } = appCoreFeature;

export const AppCoreSelectors = { selectAppInitialising, selectAppName, selectAppSettings, selectOneSignalUserId };

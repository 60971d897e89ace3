import { appCoreFeature } from './app-core.reducer';

export const AppCoreSelectors = appCoreFeature;

import { provideHttpClient } from '@angular/common/http';
import {
  inject,
  provideAppInitializer,
  provideBrowserGlobalErrorListeners,
  type ApplicationConfig,
} from '@angular/core';
import { provideRouter, withComponentInputBinding, withRouterConfig } from '@angular/router';
import { appCoreFeature } from '@core/app-core/app-core.reducer';
import { AppConfigService } from '@core/environment/app-config.service';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideRouterStore, routerReducer } from '@ngrx/router-store';
import { provideState, provideStore } from '@ngrx/store';
import { APP_ROUTES } from './app.routes';
import { FEATURE_PROVIDERS } from './feature-providers';

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideHttpClient(),
    provideIonicAngular({ mode: 'md', useSetInputAPI: true }),
    provideRouter(APP_ROUTES, withComponentInputBinding(), withRouterConfig({ paramsInheritanceStrategy: 'always' })),
    provideStore({ router: routerReducer }, { runtimeChecks: { strictStateSerializability: true } }),
    provideRouterStore(),
    provideState(appCoreFeature),
    provideAppInitializer(() => inject(AppConfigService).loadAppConfig()),
    FEATURE_PROVIDERS,
  ],
};

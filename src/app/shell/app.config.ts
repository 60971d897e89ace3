import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { inject, provideAppInitializer, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  UrlSerializer,
  withComponentInputBinding,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { provideNotifications } from '@core/alerts/notifications.providers';
import { AppCoreActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import { provideI18n } from '@core/app/i18n/i18n.providers';
import { TitleService } from '@core/app/title/title.service';
import { LinkClickInterceptor } from '@core/content/links/link-click-interceptor.service';
import { DraftStore } from '@core/data/drafts/draft-store.service';
import { BackButtonService } from '@core/device/native/back-button.service';
import { provideNavigationHistory } from '@core/navigation/history/navigation-history.providers';
import { provideTagManager } from '@core/tracking/tag-manager/tag-manager.providers';
import { provideAuthentication } from '@features/auth/data/authentication/authentication.providers';
import { provideEffects } from '@ngrx/effects';
import { provideRouterStore, routerReducer } from '@ngrx/router-store';
import { provideState, provideStore, Store } from '@ngrx/store';
import { provideStoreDevtools } from '@ngrx/store-devtools';
import { APP_ROUTES, loadAppPage } from './app.routes';
import { provideErrorReporting } from './error-reporting/error-reporting.providers';
import { FEATURE_PROVIDERS } from './feature-providers';
import { HTTP_INTERCEPTOR_CHAIN } from './http/http-interceptors';
import { provideLayout } from './layout/layout.providers';
import { providePwa } from './pwa/pwa.providers';
import { LenientUrlSerializer } from './routes/lenient-url-serializer';
import { handleNavigationError } from './routes/navigation-error-handler';
import { NotFoundEffects } from './routes/not-found.effects';
import { RoutingEffects } from './routes/routing.effects';
import { AppCoreEffects } from './start/app-core.effects';
import { provideGlobalSettings } from './start/global-settings.providers';
import { provideIonicCore } from './start/ionic.providers';
import { loadConfig } from './start/load-config';
import { startDeferredEffects } from './start/start-deferred-effects';
import { STORE_CONFIG } from './store/store-config';

// The optimiser replaces `ngDevMode` with `false`, and removes the code that depends on it.
declare const ngDevMode: unknown;

export const appConfig: ApplicationConfig = {
  providers: [
    provideErrorReporting(),
    provideHttpClient(withInterceptors(HTTP_INTERCEPTOR_CHAIN)),
    provideIonicCore(),
    provideI18n(),
    provideRouter(
      APP_ROUTES,
      withComponentInputBinding(),
      withNavigationErrorHandler(handleNavigationError),
      // `handleNavigationError` already shows and reports a failed navigation, so `resolveNavigationPromiseOnError`
      // keeps the navigation's promise from rejecting.
      withRouterConfig({
        paramsInheritanceStrategy: 'always',
        resolveNavigationPromiseOnError: true,
        // If a guard cancels a navigation by the browser's Back button, this makes the router return to the visible
        // page's entry in the browser's history. By default, the router would overwrite the previous page's entry.
        canceledNavigationResolution: 'computed',
      }),
    ),
    { provide: UrlSerializer, useClass: LenientUrlSerializer },
    providePwa(),

    provideStore({ router: routerReducer }, STORE_CONFIG),
    provideRouterStore(),
    ngDevMode ? provideStoreDevtools() : [],

    // Effects get each action in the order in which they are provided here.
    provideState(appCoreFeature),
    provideEffects(AppCoreEffects),

    provideAuthentication(),

    provideEffects(NotFoundEffects),

    provideEffects(RoutingEffects),
    provideGlobalSettings(),

    provideLayout(),
    provideNotifications(),
    provideNavigationHistory(),
    provideTagManager(),

    FEATURE_PROVIDERS,

    provideAppInitializer(startDeferredEffects),
    // Creates `DraftStore` at startup, because it must observe every login and logout.
    provideAppInitializer(() => void inject(DraftStore)),
    provideAppInitializer(() => inject(Store).dispatch(AppCoreActions.initialisePlatform())),
    provideAppInitializer(loadConfig),
    provideAppInitializer(() => inject(LinkClickInterceptor).startIntercepting()),
    provideAppInitializer(() => inject(BackButtonService).initialise()),
    provideAppInitializer(() => inject(TitleService).initialise()),
    // Loads the layout's code in parallel with the event's settings. The router would load this code only after the
    // settings.
    provideAppInitializer(() => void loadAppPage().catch(console.warn)),
  ],
};

import { inject } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivateFn } from '@angular/router';
import { AppCoreActions } from '@core/app-core/app-core.actions';
import { AppCoreSelectors } from '@core/app-core/app-core.selectors';
import { I18nService } from '@core/i18n/i18n.service';
import { appNameOf } from '@core/routing/stay-or-enter-app';
import { Store } from '@ngrx/store';
import { filter, map, observeOn, asapScheduler } from 'rxjs';

/** Opens the event that the URL names. If that fails, the move to the failed page replaces this navigation. */
export const appNameGuard: CanActivateFn = (route) => {
  const store = inject(Store);
  if (needsInitialising(route)) store.dispatch(AppCoreActions.initialiseApp({ appName: appNameOf(route) }));
  else restoreLanguage();

  return store.select(AppCoreSelectors.selectAppInitialising).pipe(
    filter((initialising) => !initialising),
    // Lets the effects of "Initialise App Success" run before the next guard looks at the store.
    observeOn(asapScheduler),
    map(() => true),
  );
};

/** The name in the URL is not enough to go by: a move to another event may have been abandoned half-way. */
export function entersAnotherApp(from: ActivatedRouteSnapshot, to: ActivatedRouteSnapshot): boolean {
  return appNameOf(from) !== appNameOf(to) || needsInitialising(to);
}

/** The container page and the failed page switch to English, and may lead back into the event that is still open. */
function restoreLanguage(): void {
  const settings = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings)();
  if (settings) inject(I18nService).initialiseAppLanguages(settings);
}

function needsInitialising(route: ActivatedRouteSnapshot): boolean {
  const store = inject(Store);
  const openApp = store.selectSignal(AppCoreSelectors.selectAppName)();
  return openApp !== appNameOf(route) || store.selectSignal(AppCoreSelectors.selectAppStalled)();
}

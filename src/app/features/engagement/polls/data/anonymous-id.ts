import { inject, type Signal } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/** The device's token, which identifies a visitor's answers on the server. `undefined` while the user is logged in. */
export function injectAnonymousId(): Signal<string | undefined> {
  return inject(Store).selectSignal(AuthenticationSelectors.selectAnonymousTokenIfUnauthenticated);
}

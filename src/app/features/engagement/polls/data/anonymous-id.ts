import { inject, type Signal } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/** The device's token, by which the server knows a visitor's answers. `undefined` while somebody is logged in. */
export function injectAnonymousId(): Signal<string | undefined> {
  return inject(Store).selectSignal(AuthenticationSelectors.selectAnonymousTokenIfUnauthenticated);
}

import { inject, type Signal } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';

/** What answers are filed under while nobody is logged in; nothing while somebody is. */
export function injectAnonymousId(): Signal<string | undefined> {
  return inject(Store).selectSignal(AuthenticationSelectors.selectAnonymousTokenIfUnauthenticated);
}

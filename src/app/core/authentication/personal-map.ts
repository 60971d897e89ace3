import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from './authentication-facade.service';

/** For what a service notes about one user, such as texts that the server has not taken yet: it empties when the login ends. */
export function injectPersonalMap<Key, Value>(): Map<Key, Value> {
  const notes = new Map<Key, Value>();
  inject(AuthenticationFacadeService)
    .loginEnded$.pipe(takeUntilDestroyed())
    .subscribe(() => notes.clear());
  return notes;
}

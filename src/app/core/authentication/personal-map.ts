import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { carriedOver } from '../store/carried-over';
import { AuthenticationFacadeService } from './authentication-facade.service';

/**
 * For what a service notes about one user, such as texts that the server has not taken yet: it empties when the login
 * ends. By its name it is found again after the document has been replaced, so it holds plain records.
 */
export function injectPersonalMap<Key, Value>(name: string): Map<Key, Value> {
  const notes = new Map<Key, Value>();
  carriedOver.keepMap(name, notes);
  inject(AuthenticationFacadeService)
    .loginEnded$.pipe(takeUntilDestroyed())
    .subscribe(() => notes.clear());
  return notes;
}

import { ApplicationRef, inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** For components that render only their visible part, since a printed page needs all of it. */
export function injectIsPrinting(): Signal<boolean> {
  const isPrinting = signal(false);
  const app = inject(ApplicationRef);
  merge(fromEvent(window, 'beforeprint'), fromEvent(window, 'afterprint'))
    .pipe(takeUntilDestroyed())
    .subscribe(({ type }) => {
      isPrinting.set(type === 'beforeprint');
      // The browser takes its picture right after this event.
      app.tick();
    });
  return isPrinting.asReadonly();
}

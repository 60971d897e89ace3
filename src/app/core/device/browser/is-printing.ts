import { ApplicationRef, inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** Whether the page is being printed. Components that render only their visible part must then render everything. */
export function injectIsPrinting(): Signal<boolean> {
  const isPrinting = signal(false);
  const app = inject(ApplicationRef);
  merge(fromEvent(window, 'beforeprint'), fromEvent(window, 'afterprint'))
    .pipe(takeUntilDestroyed())
    .subscribe(({ type }) => {
      isPrinting.set(type === 'beforeprint');
      // The browser captures the page right after this event, so render immediately.
      app.tick();
    });
  return isPrinting.asReadonly();
}

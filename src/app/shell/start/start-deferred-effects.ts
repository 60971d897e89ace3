import { createEnvironmentInjector, EnvironmentInjector, inject } from '@angular/core';
import { FirstRenderService } from '@core/routing/first-render.service';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, fromEvent, map, merge, ReplaySubject, Subject, switchMap, take } from 'rxjs';
import { DeferredCodeService } from './deferred-code.service';

/**
 * Loads and starts the deferred effects once the first page is rendered, or on an earlier click. They then get all
 * actions that have been dispatched since startup, in order.
 */
export function startDeferredEffects(): void {
  const deferredCode = inject(DeferredCodeService);
  const parent = inject(EnvironmentInjector);
  const started = new ReplaySubject<void>(1);
  const replayed = new Subject<Action>();
  inject<Actions>(Actions)
    .pipe(
      concatMap((action) =>
        started.pipe(
          take(1),
          map(() => action),
        ),
      ),
    )
    .subscribe(replayed);

  merge(inject(FirstRenderService).settled$, fromEvent(document, 'click', { capture: true }))
    .pipe(
      take(1),
      switchMap(() => deferredCode.code$),
    )
    .subscribe(({ DEFERRED_EFFECTS }) => {
      const actions = { provide: Actions, useValue: new Actions(replayed) };
      createEnvironmentInjector([actions, provideEffects(...DEFERRED_EFFECTS)], parent);
      started.next();
      // Preloads the code of the dialog in which a page asks whether to discard unsaved input. When the user leaves the
      // page, this code may be unavailable, such as without a network or after a release.
      void import('@ionic/angular/alert-controller');
    });
}

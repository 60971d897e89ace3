import { createEnvironmentInjector, EnvironmentInjector, inject } from '@angular/core';
import { FirstRenderService } from '@core/routing/first-render.service';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, fromEvent, map, merge, ReplaySubject, Subject, switchMap, take } from 'rxjs';
import { DeferredCodeService } from './deferred-code.service';

/**
 * Loads and starts the deferred effects once the first page is drawn, or at a tap before. They are then given all
 * actions since the start, in order, as if they had been there.
 */
export function startDeferredEffects(): void {
  const deferredCode = inject(DeferredCodeService);
  const parent = inject(EnvironmentInjector);
  const started = new ReplaySubject<void>(1);
  const heard = new Subject<Action>();
  inject<Actions>(Actions)
    .pipe(
      concatMap((action) =>
        started.pipe(
          take(1),
          map(() => action),
        ),
      ),
    )
    .subscribe(heard);

  merge(inject(FirstRenderService).settled$, fromEvent(document, 'click', { capture: true }))
    .pipe(
      take(1),
      switchMap(() => deferredCode.code$),
    )
    .subscribe(({ DEFERRED_EFFECTS }) => {
      const actions = { provide: Actions, useValue: new Actions(heard) };
      createEnvironmentInjector([actions, provideEffects(...DEFERRED_EFFECTS)], parent);
      started.next();
      // Fetched ahead: a page must be able to ask whether to leave it, even when the network or the old scripts are
      // gone.
      void import('@ionic/angular/alert-controller');
    });
}

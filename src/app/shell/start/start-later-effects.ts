import { createEnvironmentInjector, DOCUMENT, EnvironmentInjector, inject } from '@angular/core';
import { FirstPageService } from '@core/loading/first-page.service';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, defer, fromEvent, map, merge, ReplaySubject, retry, Subject, switchMap, take } from 'rxjs';

/** On hall wifi the code may fail to arrive, and nobody would ask for it again. */
const RETRY_MS = 2000;

/**
 * Fetches and starts them once the first page is drawn, or with a tap before. They then hear all that has happened since
 * the start, in order, as if they had been there.
 */
export function startLaterEffects(): void {
  const document = inject(DOCUMENT);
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

  merge(inject(FirstPageService).settled$, fromEvent(document, 'click', { capture: true }))
    .pipe(
      take(1),
      switchMap(() => defer(() => import('./later-effects')).pipe(retry({ delay: RETRY_MS }))),
    )
    .subscribe(({ LATER_EFFECTS }) => {
      const actions = { provide: Actions, useValue: new Actions(heard) };
      createEnvironmentInjector([actions, provideEffects(...LATER_EFFECTS)], parent);
      started.next();
    });
}

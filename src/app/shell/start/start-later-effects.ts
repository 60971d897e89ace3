import { createEnvironmentInjector, EnvironmentInjector, inject } from '@angular/core';
import { FirstPageService } from '@core/loading/first-page.service';
import { Actions, provideEffects } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, defer, map, ReplaySubject, retry, Subject, switchMap, take } from 'rxjs';

const RETRY_MS = 5000;

/**
 * Starts what goes on behind the pages once the first one is drawn. It then hears all that has happened since the start,
 * in order, as if it had been there.
 */
export function startLaterEffects(): void {
  const parent = inject(EnvironmentInjector);
  const started = new ReplaySubject<void>(1);
  const heard = new Subject<Action>();
  inject(Actions)
    .pipe(
      concatMap((action) =>
        started.pipe(
          take(1),
          map(() => action),
        ),
      ),
    )
    .subscribe(heard);

  inject(FirstPageService)
    .settled$.pipe(switchMap(() => defer(() => import('./later-effects')).pipe(retry({ delay: RETRY_MS }))))
    .subscribe(({ LATER_EFFECTS }) => {
      const actions = { provide: Actions, useValue: new Actions(heard) };
      createEnvironmentInjector([actions, provideEffects(...LATER_EFFECTS)], parent);
      started.next();
    });
}

import { inject, Injectable } from '@angular/core';
import { isTransientError } from '@core/api/http/http-status';
import { NavigationActions } from '@core/routing/navigation.actions';
import { NOT_FOUND_FAILURES } from '@core/routing/not-found-failures';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { filter, map } from 'rxjs';

@Injectable()
export class NotFoundEffects {
  private readonly actions$ = inject<Actions<Action & { error?: unknown }>>(Actions);
  private readonly failures = inject(NOT_FOUND_FAILURES);

  readonly navigateTo404$ = createEffect(() =>
    this.actions$.pipe(
      filter(({ type }) => this.failures.has(type)),
      // After a transient error, the page stays open and retries: see `FailedPageService`.
      filter(({ error }) => !isTransientError(error)),
      map(() =>
        // Replaces the page in the browser's history. Otherwise, Back would open the same page, which would fail and
        // lead to the 404 page again.
        NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.error404], extras: { replaceUrl: true } }),
      ),
    ),
  );
}

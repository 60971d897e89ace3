import { Location } from '@angular/common';
import { HttpErrorResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectPageAskedFor } from '@core/authentication/page-asked-for';
import { isRefusal } from '@core/http/http-status';
import { NavigationActions } from '@core/routing/navigation.actions';
import { NOT_FOUND_FAILURES } from '@core/routing/not-found-failures';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { filter, map } from 'rxjs';
import { rememberedFailures, rememberPage } from './remembered-page';

@Injectable()
export class NotFoundEffects {
  private readonly actions$ = inject<Actions<Action & { error?: unknown }>>(Actions);
  private readonly failures = inject(NOT_FOUND_FAILURES);
  private readonly location = inject(Location);
  private readonly pageAskedFor = injectPageAskedFor();
  private readonly router = inject(Router);

  readonly navigateTo404$ = createEffect(() =>
    this.actions$.pipe(
      filter(({ type }) => this.failures.has(type)),
      map(({ error }) => {
        // A server or a network that gave no answer may do so the next time.
        const mayBeThere = error instanceof HttpErrorResponse && !isRefusal(error);
        const failures = rememberedFailures(this.location.getState()) + 1;
        const state = mayBeThere ? rememberPage(this.router.serializeUrl(this.pageAskedFor()), failures) : undefined;
        // It replaces the failed page, or the browser's Back would only fail again and return here.
        return NavigationActions.goToAppPage({
          urlSegments: [ROUTE_PATHS.error404],
          extras: { replaceUrl: true, state },
        });
      }),
    ),
  );
}

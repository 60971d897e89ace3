import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { failFast } from '@core/device/scripts/import-script';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { delay, filter, startWith, take } from 'rxjs';

/** A URL with this string usually belongs to a rendered agenda, which adds the selected day as a query parameter. */
const RENDERED_AGENDA = `/${MODULE_ROUTE_PATHS.agenda}/list?`;
const PRELOAD_DELAY_MS = 2000;

/**
 * Preloads the code of the session page while the user is in the agenda, because most users open a session from there.
 */
@Service()
export class SessionPreloadService {
  constructor() {
    const router = inject(Router);
    router.events
      .pipe(
        startWith(undefined),
        filter(() => router.url.includes(RENDERED_AGENDA)),
        take(1),
        delay(PRELOAD_DELAY_MS),
      )
      // A failed request isn't retried here, but when the user opens a session.
      .subscribe(() => void failFast(() => import('@features/session/session.routes')).catch(console.warn));
  }
}

import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { failFast } from '@core/device/scripts/import-script';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { delay, filter, startWith, take } from 'rxjs';

/** The agenda writes its day into the address once it is drawn. */
const DRAWN_AGENDA = `/${MODULE_ROUTE_PATHS.agenda}/list?`;
const TIME_TO_LOOK_MS = 2000;

/** Fetches the code of a session's page before the tap: from the agenda, nearly everybody goes on to a session. */
@Service()
export class SessionPreloadService {
  constructor() {
    const router = inject(Router);
    router.events
      .pipe(
        startWith(undefined),
        filter(() => router.url.includes(DRAWN_AGENDA)),
        take(1),
        delay(TIME_TO_LOOK_MS),
      )
      // If it is lost, it is not asked for again and again: the tap does that.
      .subscribe(() => void failFast(() => import('@features/session/session.routes')).catch(console.warn));
  }
}

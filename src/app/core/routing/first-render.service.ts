import { ApplicationRef, inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, delay, filter, map, race, shareReplay, take, type Observable } from 'rxjs';

/** Long enough for the browser to paint the page after rendering. */
const QUIET_MS = 50;
const MAX_WAIT_MS = 2500;

/** Delays work that isn't needed for the first page, because this work would slow the page down. */
@Service()
export class FirstRenderService {
  /**
   * Emits when the first page has loaded its data and is rendered, or after a timeout. Emits immediately to later
   * subscribers.
   */
  readonly settled$: Observable<true> = race(
    inject(ApplicationRef).isStable.pipe(debounceTime(QUIET_MS), filter(Boolean)),
    inject(Router).events.pipe(
      filter((event) => event instanceof NavigationEnd),
      delay(MAX_WAIT_MS),
    ),
  ).pipe(
    take(1),
    map(() => true as const),
    shareReplay(1),
  );
}

import { ApplicationRef, inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, delay, filter, map, race, shareReplay, take, type Observable } from 'rxjs';

/** Long enough for what has just been drawn to be painted. */
const QUIET_MS = 50;
const MAX_WAIT_MS = 2500;

/** For whatever can wait until the first page of a visit is drawn. That needs the network and the processor first. */
@Service()
export class FirstRenderService {
  /** Emits once that page has its answers and is drawn, or has been waited for long enough. Later, it emits at once. */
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

import { ApplicationRef, inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { debounceTime, delay, filter, map, race, shareReplay, take, type Observable } from 'rxjs';

/** Long enough for what has just been drawn to be painted. */
const QUIET_MS = 50;
const LONGEST_WAIT_MS = 2500;

/** Lets what nobody is looking at leave the line and the processor to the first page of a visit. */
@Service()
export class FirstPageService {
  /** Emits once that page has its answers and is drawn, or has been waited for long enough; at once ever after. */
  readonly settled$: Observable<true> = race(
    inject(ApplicationRef).isStable.pipe(debounceTime(QUIET_MS), filter(Boolean)),
    inject(Router).events.pipe(
      filter((event) => event instanceof NavigationEnd),
      delay(LONGEST_WAIT_MS),
    ),
  ).pipe(
    take(1),
    map(() => true as const),
    shareReplay(1),
  );
}

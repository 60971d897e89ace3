import { inject, Service } from '@angular/core';
import type { RealtimeClient } from 'ably';
import { filter, from, fromEvent, merge, switchMap, take, type Observable } from 'rxjs';
import { FailedReads } from '../loading/failed-reads.service';
import { FirstPageService } from '../loading/first-page.service';

/** A whole hall may lose its connections at once, so this spreads the first tries over ten seconds. */
const FIRST_PAUSE_MS = 20_000;

@Service()
export class AblyFactoryService {
  private readonly failedReads = inject(FailedReads);
  private readonly firstPage = inject(FirstPageService);
  private readonly comesToFront$ = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));

  /**
   * Makes a client that takes its tokens from `token$`, emits it once it is connected, and completes; from then on
   * it is the caller's to close. A client that nobody waits for any more is closed here.
   */
  connect(token$: Observable<string>, clientId?: string): Observable<RealtimeClient> {
    return this.firstPage.settled$.pipe(
      switchMap(() => token$),
      switchMap((token) =>
        from(import('./ably-connection')).pipe(
          switchMap(({ connectClient }) =>
            connectClient({
              token,
              token$,
              clientId,
              // A refusal may have passed by the time that somebody looks at the app again.
              nextTry: (error, failures) =>
                merge(this.failedReads.nextTry(error, failures, FIRST_PAUSE_MS), this.comesToFront$).pipe(take(1)),
            }),
          ),
        ),
      ),
    );
  }
}

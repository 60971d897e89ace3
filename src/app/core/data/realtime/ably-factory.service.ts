import { inject, Service } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import type { RealtimeClient } from 'ably';
import { from, merge, switchMap, take, type Observable } from 'rxjs';

/** A whole hall may lose its connections at once, so this spreads the first tries over ten seconds. */
const FIRST_PAUSE_MS = 20_000;

@Service()
export class AblyFactoryService {
  private readonly readRetry = inject(ReadRetryService);
  private readonly firstRender = inject(FirstRenderService);

  /**
   * Makes a client that takes its tokens from `token$`, emits it once it is connected, and completes; from then on
   * it is the caller's to close. A client that nobody waits for any more is closed here.
   */
  connect(token$: Observable<string>, clientId?: string): Observable<RealtimeClient> {
    return this.firstRender.settled$.pipe(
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
                merge(this.readRetry.nextAttempt(error, failures, FIRST_PAUSE_MS), becomesVisible$).pipe(take(1)),
            }),
          ),
        ),
      ),
    );
  }
}

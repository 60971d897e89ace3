import { inject, Service } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import type { RealtimeClient } from 'ably';
import { from, merge, switchMap, take, type Observable } from 'rxjs';

/**
 * All clients may disconnect simultaneously. `backoffDelay` adds random jitter of up to 50 %, which spreads their first
 * retries over ten seconds.
 */
const FIRST_RETRY_DELAY_MS = 20_000;

@Service()
export class AblyFactoryService {
  private readonly readRetry = inject(ReadRetryService);
  private readonly firstRender = inject(FirstRenderService);

  /**
   * Emits a client when it has connected, and completes. The caller must close this client later. Unsubscribing before
   * the client is emitted cancels the connection. `token$` fetches a new token on subscription.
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
              // Also retries when the app becomes visible, because a rejection may be outdated by then.
              nextAttempt: (error, failures) =>
                merge(this.readRetry.nextAttempt(error, failures, FIRST_RETRY_DELAY_MS), becomesVisible$).pipe(take(1)),
            }),
          ),
        ),
      ),
    );
  }
}

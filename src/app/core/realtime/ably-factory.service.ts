import { inject, Service } from '@angular/core';
import type { RealtimeClient } from 'ably';
import { from, switchMap, type Observable } from 'rxjs';
import { FirstPageService } from '../loading/first-page.service';

@Service()
export class AblyFactoryService {
  private readonly firstPage = inject(FirstPageService);

  /**
   * Makes a client that takes its tokens from `token$`, emits it once it is connected, and completes; from then on
   * it is the caller's to close. A client that nobody waits for any more is closed here.
   */
  connect(token$: Observable<string>, clientId?: string): Observable<RealtimeClient> {
    return this.firstPage.settled$.pipe(
      switchMap(() => token$),
      switchMap((token) =>
        from(import('./ably-connection')).pipe(
          switchMap(({ connectClient }) => connectClient(token, token$, clientId)),
        ),
      ),
    );
  }
}

import { inject, Service } from '@angular/core';
import type { ClientOptions, RealtimeClient } from 'ably';
import { firstValueFrom, from, Observable, switchMap } from 'rxjs';
import { FirstPageService } from '../loading/first-page.service';

/** For so long the client waits for a token. Then it asks again. */
const CLIENT_PATIENCE_MS = 10_000;

@Service()
export class AblyFactoryService {
  private readonly firstPage = inject(FirstPageService);

  /**
   * Makes a client that takes its tokens from `token$`, emits it once it is connected, and completes; from then on
   * it is the caller's to close. A client that nobody waits for any more is closed here.
   */
  connect(token$: Observable<string>, clientId?: string): Observable<RealtimeClient> {
    let coming: Promise<string> | undefined;
    const authCallback: ClientOptions['authCallback'] = (_, answer) => {
      const asked = Date.now();
      coming ??= firstValueFrom(token$);
      coming.then(
        (token) => {
          // A token that comes too late for the client is there when it next asks.
          if (Date.now() - asked < CLIENT_PATIENCE_MS) coming = undefined;
          answer(null, token);
        },
        (error: unknown) => {
          coming = undefined;
          answer((error as Error).message, null);
        },
      );
    };
    // The client refuses an id that is named but undefined.
    const options = { authCallback, ...(clientId && { clientId }) };
    return this.firstPage.settled$.pipe(
      switchMap(() => token$),
      switchMap((token) =>
        from(import('./ably-client')).pipe(
          switchMap(({ createClient }) => whenConnected(createClient({ ...options, token }), clientId)),
        ),
      ),
    );
  }
}

function whenConnected(client: RealtimeClient, clientId = ''): Observable<RealtimeClient> {
  return new Observable((subscriber) => {
    let handedOver = false;
    client.connection.once('connected', () => {
      handedOver = true;
      subscriber.next(client);
      subscriber.complete();
    });
    client.connection.on('failed', () => {
      const text = `Ably Client: Failed to connect to ably with key: ${clientId}`;
      console.error(text);
      subscriber.error(text);
    });
    client.connection.on('disconnected', () =>
      console.warn('Ably Client: Connection lost, temporarily disconnected. Ably will attempt to reconnect...'),
    );
    client.connection.on('suspended', () =>
      console.warn('Ably Client: Ably has been disconnected for 2 minutes, connection suspended.'),
    );
    return () => {
      if (!handedOver) client.close();
    };
  });
}

import type { ClientOptions, RealtimeClient } from 'ably';
import { firstValueFrom, Observable } from 'rxjs';
import { createClient } from './ably-client';

/** For so long the client waits for a token. Then it asks again. */
const CLIENT_PATIENCE_MS = 10_000;

/** Makes a client that takes its next tokens from `token$`, and emits it once it is connected. */
export function connectClient(
  token: string,
  token$: Observable<string>,
  clientId?: string,
): Observable<RealtimeClient> {
  let coming: Promise<string> | undefined;
  const authCallback: ClientOptions['authCallback'] = (_, answer) => {
    const asked = Date.now();
    coming ??= firstValueFrom(token$);
    coming.then(
      (next) => {
        // A token that comes too late for the client is there when it next asks.
        if (Date.now() - asked < CLIENT_PATIENCE_MS) coming = undefined;
        answer(null, next);
      },
      (error: unknown) => {
        coming = undefined;
        answer((error as Error).message, null);
      },
    );
  };
  // The client refuses an id that is named but undefined.
  return whenConnected(createClient({ authCallback, token, ...(clientId && { clientId }) }), clientId);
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

import { isPermanentError } from '@core/api/http/http-status';
import type { ClientOptions, RealtimeClient } from 'ably';
import { ErrorInfo } from 'ably/modular';
import { firstValueFrom, Observable, Subject, takeUntil } from 'rxjs';
import { createClient } from './ably-client';

/** For so long the client waits for a token. Then it asks again. */
const CLIENT_PATIENCE_MS = 10_000;

interface ConnectionOptions {
  /** The first token. */
  token: string;
  /** Gives the next ones. */
  token$: Observable<string>;
  clientId?: string;
  /** Emits when it is time to connect again. `failures` says how often the client has given up by now. */
  nextTry: (error: unknown, failures: number) => Observable<unknown>;
}

/** Makes a client, and emits it once it is connected. From then on, it is made to go on even where it gives up. */
export function connectClient({ token, token$, clientId, nextTry }: ConnectionOptions): Observable<RealtimeClient> {
  let coming: Promise<string> | undefined;
  let refusal: unknown;
  const authCallback: ClientOptions['authCallback'] = (_, answer) => {
    const asked = Date.now();
    refusal = undefined;
    coming ??= firstValueFrom(token$);
    coming.then(
      (next) => {
        // A token that comes too late for the client is there when it next asks.
        if (Date.now() - asked < CLIENT_PATIENCE_MS) coming = undefined;
        answer(null, next);
      },
      (error: unknown) => {
        coming = undefined;
        if (isPermanentError(error)) refusal = error;
        const { message } = error as Error;
        // With a 403 the client gives up. After any other error it goes on asking.
        answer(refusal ? new ErrorInfo(message, 40_300, 403) : message, null);
      },
    );
  };
  // The client refuses an id that is named but undefined.
  const client = createClient({ authCallback, token, ...(clientId && { clientId }) });

  return new Observable((subscriber) => {
    let handedOver = false;
    let failures = 0;
    const closed$ = new Subject<void>();
    client.connection.once('connected', () => {
      handedOver = true;
      subscriber.next(client);
      subscriber.complete();
    });
    client.connection.once('closed', () => closed$.next());
    client.connection.on('failed', () => {
      const text = `Ably Client: Failed to connect to ably with key: ${clientId ?? ''}`;
      console.error(text);
      const error = refusal ?? text;
      if (handedOver) {
        nextTry(error, ++failures)
          .pipe(takeUntil(closed$))
          .subscribe(() => reconnect(client));
      } else subscriber.error(error);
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

function reconnect(client: RealtimeClient): void {
  client.connect();
  // The client joins again by itself only what it has not given up.
  for (const channel of Object.values(client.channels.all))
    if (channel.state === 'failed') channel.attach().catch(console.warn);
}

import { isPermanentError } from '@core/api/http/http-status';
import type { ClientOptions, RealtimeClient } from 'ably';
import { ErrorInfo } from 'ably/modular';
import { firstValueFrom, Observable, Subject, takeUntil } from 'rxjs';
import { createClient } from './ably-client';

/** How long the client waits for a token before it requests another. */
const TOKEN_TIMEOUT_MS = 10_000;

interface ConnectionOptions {
  /** The first token. */
  token: string;
  /** Fetches a new token on subscription. */
  token$: Observable<string>;
  clientId?: string;
  /** Emits when the client should reconnect. `failures` is how often the client has given up. */
  nextAttempt: (error: unknown, failures: number) => Observable<unknown>;
}

/** Emits the client when it has connected. From then on, reconnects it whenever it gives up. */
export function connectClient({ token, token$, clientId, nextAttempt }: ConnectionOptions): Observable<RealtimeClient> {
  let pendingToken: Promise<string> | undefined;
  let permanentError: unknown;
  const authCallback: ClientOptions['authCallback'] = (_, callback) => {
    const requestedAt = Date.now();
    permanentError = undefined;
    pendingToken ??= firstValueFrom(token$);
    pendingToken.then(
      (next) => {
        // Discards the token, so that the client's next request fetches a new one. But if this token arrives after the
        // timeout, the client has already stopped waiting for it. The token is then kept for the next request.
        if (Date.now() - requestedAt < TOKEN_TIMEOUT_MS) pendingToken = undefined;
        callback(null, next);
      },
      (error: unknown) => {
        pendingToken = undefined;
        if (isPermanentError(error)) permanentError = error;
        const { message } = error as Error;
        // The client gives up after a 403, and retries after any other error.
        callback(permanentError ? new ErrorInfo(message, 40_300, 403) : message, null);
      },
    );
  };
  // The client throws if `clientId` is present but undefined.
  const client = createClient({ authCallback, token, ...(clientId && { clientId }) });

  return new Observable((subscriber) => {
    let wasEmitted = false;
    let failures = 0;
    const closed$ = new Subject<void>();
    client.connection.once('connected', () => {
      wasEmitted = true;
      subscriber.next(client);
      subscriber.complete();
    });
    client.connection.once('closed', () => closed$.next());
    client.connection.on('failed', () => {
      const text = `Ably Client: Failed to connect to ably with key: ${clientId ?? ''}`;
      console.error(text);
      const error = permanentError ?? text;
      if (wasEmitted) {
        nextAttempt(error, ++failures)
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
      if (!wasEmitted) client.close();
    };
  });
}

function reconnect(client: RealtimeClient): void {
  client.connect();
  // The client doesn't rejoin failed channels by itself.
  for (const channel of Object.values(client.channels.all))
    if (channel.state === 'failed') channel.attach().catch(console.warn);
}

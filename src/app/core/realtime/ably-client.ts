import { environment } from '@environments/environment';
import type { ClientOptions, RealtimeClient } from 'ably';
import { BaseRealtime, FetchRequest, WebSocketTransport } from 'ably/modular';

/** Where the library looks up how to listen to the window. Its types leave this out, so it may go. */
const { Platform } = BaseRealtime as { Platform?: { Config: object } };

// Reached only through `import()`. Naming the parts here lets the bundler drop the rest of the library.
export function createClient(options: ClientOptions): RealtimeClient {
  // A client never takes back its listeners on the window, which would keep one for every session that was visited.
  const closed = new AbortController();
  Object.assign(Platform?.Config ?? {}, {
    addEventListener: (type: string, listener: () => void) =>
      addEventListener(type, listener, { signal: closed.signal }),
  });
  const client = new BaseRealtime({
    ...options,
    ...environment.realtimeClientOptions,
    plugins: { WebSocketTransport, FetchRequest },
  });
  client.connection.once('closed', () => closed.abort());
  return client;
}

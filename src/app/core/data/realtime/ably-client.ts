import { environment } from '@environments/environment';
import type { ClientOptions, RealtimeClient } from 'ably';
import { BaseRealtime, FetchRequest, WebSocketTransport, XHRPolling } from 'ably/modular';

/** The library's settings for listening to the window. They are not in its types, so a later version may lack them. */
const { Platform } = BaseRealtime as { Platform?: { Config: object } };

// Naming the parts here lets the bundler drop the rest of the library.
export function createClient(options: ClientOptions): RealtimeClient {
  // The library never removes its listeners from the window. They would keep a client for every session visited.
  const closed = new AbortController();
  Object.assign(Platform?.Config ?? {}, {
    addEventListener: (type: string, listener: () => void) =>
      addEventListener(type, listener, { signal: closed.signal }),
  });
  const client = new BaseRealtime({
    ...options,
    ...environment.realtimeClientOptions,
    // Browsers also say `beforeunload` for a tap on a mail or phone link, and may bring back a page that was left. A
    // client that has closed itself by then never connects again.
    closeOnUnload: false,
    // Some networks let no WebSocket through.
    plugins: { WebSocketTransport, XHRPolling, FetchRequest },
  });
  client.connection.once('closed', () => closed.abort());
  return client;
}

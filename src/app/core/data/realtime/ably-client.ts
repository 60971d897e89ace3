import { environment } from '@environments/environment';
import type { ClientOptions, RealtimeClient } from 'ably';
import { BaseRealtime, FetchRequest, WebSocketTransport, XHRPolling } from 'ably/modular';

/**
 * The library's internal settings, such as its function for adding listeners to the window. They are not in its types,
 * so a later version may lack them.
 */
const { Platform } = BaseRealtime as { Platform?: { Config: object } };

// Selecting the plugins here lets the bundler drop the rest of the library.
export function createClient(options: ClientOptions): RealtimeClient {
  // The library never removes its listeners from the window, which would keep each closed client in memory. So `closed`
  // removes them.
  const closed = new AbortController();
  Object.assign(Platform?.Config ?? {}, {
    addEventListener: (type: string, listener: () => void) =>
      addEventListener(type, listener, { signal: closed.signal }),
  });
  const client = new BaseRealtime({
    ...options,
    ...environment.realtimeClientOptions,
    // Browsers also fire `beforeunload` for a tap on a mail or phone link, and may restore a closed page. If the client
    // closed itself on this event, it would never reconnect.
    closeOnUnload: false,
    // Some networks block WebSockets, so `XHRPolling` is the fallback.
    plugins: { WebSocketTransport, XHRPolling, FetchRequest },
  });
  client.connection.once('closed', () => closed.abort());
  return client;
}

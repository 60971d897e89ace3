import { environment } from '@environments/environment';
import type { ClientOptions, RealtimeClient } from 'ably';
import { BaseRealtime, FetchRequest, WebSocketTransport } from 'ably/modular';

// Reached only through `import()`. Naming the parts here lets the bundler drop the rest of the library.
export function createClient(options: ClientOptions): RealtimeClient {
  return new BaseRealtime({
    ...options,
    ...environment.realtimeClientOptions,
    plugins: { WebSocketTransport, FetchRequest },
  });
}

import { valueOr404 } from '../../http/requests';
import type { Routers } from '../../http/routers';

const JSON_HEADERS = { 'Content-Type': 'application/json' };

/** Adds the endpoint for realtime tokens, and the long polling that Ably's client uses if WebSockets are blocked. */
export function registerRealtimeEndpoints({ open, site }: Routers): void {
  open.get('/get-ably-token/', (c) => c.json({ token: c.var.platform.realtime.issueToken() }));

  site.get('/comet/connect', async (c) => {
    const socket = c.var.platform.realtime.acceptPollingClient(new URL(c.req.url).searchParams);
    return c.body(await socket.nextFrames(), 200, JSON_HEADERS);
  });

  site.on(['GET', 'POST'], '/comet/:key/:call', async (c) => {
    const socket = valueOr404(c.var.platform.realtime.findPollingSocket(c.req.param('key')));
    switch (c.req.param('call')) {
      case 'recv':
        return c.body(await socket.nextFrames(), 200, JSON_HEADERS);
      case 'send':
        for (const frame of await c.req.json<object[]>()) socket.emit('message', Buffer.from(JSON.stringify(frame)));
        return c.json([]);
      default:
        socket.close();
        return c.json([]);
    }
  });
}

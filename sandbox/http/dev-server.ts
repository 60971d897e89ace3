import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';
import type { Handler } from 'hono';
import { proxy } from 'hono/proxy';

export interface DevServer {
  devServerPort: number;
  /**
   * Returns the preload script. The development server, unlike a production build, doesn't add this script to
   * `index.html`.
   */
  createPreloadScript: () => Promise<string>;
}

const PRELOAD_SCRIPT = '/first-script.js';

/** Forwards a request to the development server, and adds the preload script to `index.html`. */
export function proxyDevServer({ devServerPort, createPreloadScript }: DevServer): Handler {
  return async (c) => {
    const { pathname, search } = new URL(c.req.url);
    if (pathname === PRELOAD_SCRIPT)
      return c.body(await createPreloadScript(), 200, { 'Content-Type': 'text/javascript' });
    const response = await proxy(`http://127.0.0.1:${devServerPort}${pathname}${search}`, {
      headers: c.req.header(),
    }).catch(() => c.html('<meta http-equiv="refresh" content="1" />The app is being built…', 503));
    if (!response.headers.get('Content-Type')?.startsWith('text/html')) return response;
    const page = await response.text();
    const script = `<script src="${PRELOAD_SCRIPT}" type="module" async></script>`;
    return c.html(page.replace('</head>', `${script}</head>`), response.status as 200);
  };
}

/** Forwards the live-reload socket to the development server. */
export function tunnelToDevServer(port: number, request: IncomingMessage, socket: Duplex): void {
  const target = connect(port, '127.0.0.1');
  const headers = Object.entries(request.headers).map(([name, value]) => `${name}: ${String(value)}\r\n`);
  target.write(`GET ${request.url ?? '/'} HTTP/1.1\r\n${headers.join('')}\r\n`);
  target.on('error', () => socket.destroy());
  socket.on('error', () => target.destroy());
  socket.pipe(target).pipe(socket);
}

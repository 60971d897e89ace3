import type { IncomingMessage } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';
import type { Handler } from 'hono';
import { proxy } from 'hono/proxy';

/** Passes a request on to the development server. */
export function devServer(port: number): Handler {
  return (c) => {
    const { pathname, search } = new URL(c.req.url);
    return proxy(`http://127.0.0.1:${port}${pathname}${search}`, { headers: c.req.header() }).catch(() =>
      c.html('<meta http-equiv="refresh" content="1" />The app is being built…', 503),
    );
  };
}

/** Passes the live-reload socket on. */
export function tunnelToDevServer(port: number, request: IncomingMessage, socket: Duplex): void {
  const target = connect(port, '127.0.0.1');
  const headers = Object.entries(request.headers).map(([name, value]) => `${name}: ${String(value)}\r\n`);
  target.write(`GET ${request.url ?? '/'} HTTP/1.1\r\n${headers.join('')}\r\n`);
  target.on('error', () => socket.destroy());
  socket.on('error', () => target.destroy());
  socket.pipe(target).pipe(socket);
}

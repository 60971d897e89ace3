import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { WebSocketServer } from 'ws';
import { builtApp, type Release } from './http/built-app';
import { devServer, type DevServer, tunnelToDevServer } from './http/dev-server';
import { createRest } from './http/rest';
import { Platform, type PlatformOptions } from './platform/platform';
import { Traffic } from './platform/traffic';

export interface SandboxOptions extends PlatformOptions {
  /** 0 takes any free one. */
  port: number;
  app: Release | DevServer;
}

export interface Sandbox extends Platform {
  /** Requests for the files of a built app, apart from those for the platform. */
  files: Traffic;
  /** Puts another build in the place of the one on the server. */
  deploy(folder: string): void;
  stop(): Promise<void>;
}

/** Starts a platform of its own, with fresh events, on loopback. */
export async function startSandbox({ port, app, ...options }: SandboxOptions): Promise<Sandbox> {
  const server = createServer().listen(port, '127.0.0.1');
  await once(server, 'listening');
  const platform = new Platform((server.address() as AddressInfo).port, options);

  const rest = createRest(platform);
  // The app asks below the first segment of its address, which is empty on "/".
  for (const prefix of ['', '/', '/:app'])
    rest.get(`${prefix}/assets/data/appConfig.json`, (c) => c.json(platform.config));
  const files = new Traffic();
  rest.get('*', 'folder' in app ? builtApp(app, files) : devServer(app));
  const listener = getRequestListener(rest.fetch, { overrideGlobalObjects: false });
  server.on('request', (request, response) => void listener(request, response));

  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    if ('devServerPort' in app && request.headers['sec-websocket-protocol']?.startsWith('vite')) {
      tunnelToDevServer(app.devServerPort, request, socket);
      return;
    }
    if (platform.refusesSockets) {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
      return;
    }
    const [path, query] = (request.url ?? '').split('?');
    sockets.handleUpgrade(request, socket, head, (client) => {
      if (path === '/.ws') platform.presence.accept(client, request.headers.host ?? '');
      else platform.realtime.accept(client, new URLSearchParams(query));
    });
  });

  return Object.assign(platform, {
    files,
    deploy(folder: string) {
      if ('folder' in app) app.folder = folder;
    },
    async stop() {
      for (const client of sockets.clients) client.terminate();
      const closed = once(server.close(), 'close');
      server.closeAllConnections();
      await closed;
    },
  });
}

import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { WebSocketServer } from 'ws';
import { presenceEndpoints } from './features';
import { builtApp, type Release } from './http/built-app';
import { devServer, type DevServer, tunnelToDevServer } from './http/dev-server';
import { createRest, reportDefects } from './http/rest';
import type { SiteEnv } from './http/routers';
import { Platform, type PlatformOptions } from './platform/platform';
import { Traffic } from './platform/traffic';

export interface SandboxOptions extends PlatformOptions {
  /** 0 takes any free one. */
  port: number;
  app: Release | DevServer;
  /** Gives the platform a port of its own, so that it is another origin to the app, as in most deployments. */
  isApart?: boolean;
}

export interface Sandbox extends Platform {
  /** Requests for the files of a built app, apart from those for the platform. */
  files: Traffic;
  /** Puts another build in the place of the one on the server. */
  deploy(folder: string): void;
  stop(): Promise<void>;
}

async function listen(port: number): Promise<Server> {
  const server = createServer().listen(port, '127.0.0.1');
  await once(server, 'listening');
  return server;
}

const portOf = (server: Server) => (server.address() as AddressInfo).port;

/** What is on the app's own origin beside it: its build holds the address of the presence database. */
function createSite(platform: Platform): Hono<SiteEnv> {
  const site = new Hono<SiteEnv>();
  site.use((c, next) => {
    c.set('platform', platform);
    return next();
  });
  presenceEndpoints({ site });
  reportDefects(site, platform);
  return site;
}

/** Starts a platform of its own, with fresh events, on loopback. */
export async function startSandbox({ port, app, isApart, ...options }: SandboxOptions): Promise<Sandbox> {
  const appServer = await listen(port);
  const apiServer = isApart ? await listen(0) : appServer;
  const platform = new Platform({ app: portOf(appServer), api: portOf(apiServer) }, options);

  const rest = createRest(platform);
  const site = isApart ? createSite(platform) : rest;
  // The app asks below the first segment of its address, which is empty on "/".
  for (const prefix of ['', '/', '/:app'])
    site.get(`${prefix}/assets/data/appConfig.json`, (c) => c.json(platform.config));
  const files = new Traffic();
  site.get('*', 'folder' in app ? builtApp(app, files) : devServer(app));

  const sockets = new WebSocketServer({ noServer: true });
  const servers = new Map([
    [appServer, site],
    [apiServer, rest],
  ]);
  for (const [server, { fetch }] of servers) {
    const listener = getRequestListener(fetch, { overrideGlobalObjects: false });
    server.on('request', (request, response) => void listener(request, response));
    server.on('upgrade', (request, socket, head) => {
      if ('devServerPort' in app && request.headers['sec-websocket-protocol']?.startsWith('vite')) {
        tunnelToDevServer(app.devServerPort, request, socket);
        return;
      }
      if (platform.refusesSockets) {
        socket.on('error', () => socket.destroy());
        socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
        return;
      }
      const [path, query] = (request.url ?? '').split('?');
      sockets.handleUpgrade(request, socket, head, (client) => {
        if (path === '/.ws') platform.presence.accept(client, request.headers.host ?? '');
        else platform.realtime.accept(client, new URLSearchParams(query));
      });
    });
  }

  return Object.assign(platform, {
    files,
    deploy(folder: string) {
      if ('folder' in app) app.folder = folder;
    },
    async stop() {
      for (const client of sockets.clients) client.terminate();
      for (const server of servers.keys()) {
        const closed = once(server.close(), 'close');
        server.closeAllConnections();
        await closed;
      }
    },
  });
}

import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { WebSocketServer } from 'ws';
import { registerPresenceEndpoints } from './features';
import { serveBuild, type Release } from './http/built-app';
import { proxyDevServer, type DevServer, tunnelToDevServer } from './http/dev-server';
import { createPlatformSite, reportDefects } from './http/platform-site';
import type { SiteEnv } from './http/routers';
import { Platform, type PlatformOptions } from './platform/platform';
import { Traffic } from './platform/traffic';

export interface SandboxOptions extends PlatformOptions {
  /** 0: any free port. */
  port: number;
  app: Release | DevServer;
  /**
   * Set to serve the app and the platform on different ports. They then have different origins, as in most deployments.
   */
  hasSeparateApiOrigin?: boolean;
}

export interface Sandbox extends Platform {
  /** The requests for the built app's files. Requests to the platform are in `traffic`. */
  fileTraffic: Traffic;
  /** Replaces the build that is served. */
  deploy(folder: string): void;
  stop(): Promise<void>;
}

async function listen(port: number): Promise<Server> {
  const server = createServer().listen(port, '127.0.0.1');
  await once(server, 'listening');
  return server;
}

const portOf = (server: Server) => (server.address() as AddressInfo).port;

/**
 * Returns the web server for the app's origin. Needed only if the API has another origin. Includes the presence
 * database, because the build expects this database at the app's origin.
 */
function createAppSite(platform: Platform): Hono<SiteEnv> {
  const site = new Hono<SiteEnv>();
  site.use((c, next) => {
    c.set('platform', platform);
    return next();
  });
  registerPresenceEndpoints({ site });
  reportDefects(site, platform);
  return site;
}

/** Starts a new platform with fresh events. Its servers listen only on the loopback interface. */
export async function startSandbox({ port, app, hasSeparateApiOrigin, ...options }: SandboxOptions): Promise<Sandbox> {
  const appServer = await listen(port);
  const apiServer = hasSeparateApiOrigin ? await listen(0) : appServer;
  const platform = new Platform({ app: portOf(appServer), api: portOf(apiServer) }, options);

  const platformSite = createPlatformSite(platform);
  const appSite = hasSeparateApiOrigin ? createAppSite(platform) : platformSite;
  // The app requests its configuration below the event's path, such as `/demo/assets/…` for the event `demo`. On "/",
  // the event's name is empty, so the path begins with two slashes.
  for (const prefix of ['', '/', '/:app'])
    appSite.get(`${prefix}/assets/data/appConfig.json`, (c) => c.json(platform.config));
  const fileTraffic = new Traffic();
  appSite.get('*', 'folder' in app ? serveBuild(app, fileTraffic) : proxyDevServer(app));

  const sockets = new WebSocketServer({ noServer: true });
  const servers = new Map([
    [appServer, appSite],
    [apiServer, platformSite],
  ]);
  for (const [server, { fetch }] of servers) {
    const listener = getRequestListener(fetch, { overrideGlobalObjects: false });
    server.on('request', (request, response) => void listener(request, response));
    server.on('upgrade', (request, socket, head) => {
      if ('devServerPort' in app && request.headers['sec-websocket-protocol']?.startsWith('vite')) {
        tunnelToDevServer(app.devServerPort, request, socket);
        return;
      }
      if (platform.blocksWebSockets) {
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
    fileTraffic,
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

import { existsSync, readFileSync, statSync } from 'node:fs';
import { extname, join, resolve, sep } from 'node:path';
import { brotliCompressSync, constants } from 'node:zlib';
import { serveStatic } from '@hono/node-server/serve-static';
import type { Context, MiddlewareHandler } from 'hono';
import { getMimeType } from 'hono/utils/mime';
import type { Traffic } from '../platform/traffic';
import type { SiteEnv } from './routers';

/** Allows neither inline scripts nor `eval`. Deployments should send the same policy. */
const CONTENT_SECURITY_POLICY = [
  "script-src 'self' https://www.googletagmanager.com https://www.google-analytics.com https://*.hotjar.com",
  "worker-src 'self' blob:",
  'object-src http: https:',
  "base-uri 'self'",
].join('; ');

const COMPRESSIBLE = /\.(css|html|js|json|svg)$/;
const HASHED = /-[\w-]{8}\.(css|js|woff2)$/;

const compressed = new Map<string, Uint8Array<ArrayBuffer>>();

function compress(path: string, quality: number): Uint8Array<ArrayBuffer> {
  const key = `${path} ${statSync(path).mtimeMs} ${quality}`;
  const bytes =
    compressed.get(key) ??
    brotliCompressSync(readFileSync(path), { params: { [constants.BROTLI_PARAM_QUALITY]: quality } });
  compressed.set(key, bytes);
  return bytes;
}

export interface Release {
  /** The folder of the served build. `Sandbox.deploy` changes it. */
  folder: string;
  brotliQuality?: number;
}

/** Sends half of a file, and then cuts the connection. */
function cutHalfway(c: Context<SiteEnv>, bytes: Uint8Array<ArrayBuffer>): Response {
  c.header('Content-Length', String(bytes.length));
  return c.body(
    new ReadableStream<Uint8Array<ArrayBuffer>>({
      start: (controller) => controller.enqueue(bytes.subarray(0, bytes.length / 2)),
      pull: (controller) => {
        c.env.incoming.socket.destroy();
        controller.close();
      },
    }),
  );
}

/** Serves a build as docs/nginx.conf does: compressed, with byte ranges, and with `index.html` at the URLs of pages. */
export function serveBuild(release: Release, traffic: Traffic): MiddlewareHandler<SiteEnv> {
  return async (c, next) => {
    const failure = await traffic.interceptRequest({
      method: 'GET',
      url: c.req.path,
      headers: c.req.header(),
      body: undefined,
    });
    c.header('Content-Security-Policy', CONTENT_SECURITY_POLICY);
    c.header('Referrer-Policy', 'strict-origin');
    c.header('X-Content-Type-Options', 'nosniff');
    // Respond to a simulated failure with an HTML page, as web servers do, and not with JSON.
    if (failure?.status) return c.html(`<h1>${failure.status}</h1>`, failure.status as 500);

    const root = resolve(release.folder);
    const requested = join(root, c.req.path);
    const isFile = requested.startsWith(root + sep) && existsSync(requested) && statSync(requested).isFile();
    const isPageRequest = extname(requested) === '' || c.req.header('Accept')?.includes('text/html');
    const path = isFile ? requested : join(root, 'index.html');
    if (!(isFile || isPageRequest) || !existsSync(path)) return c.text('Not found', 404);

    c.header('Content-Type', getMimeType(path) ?? 'application/octet-stream');
    c.header('Cache-Control', HASHED.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache');
    if (failure) return cutHalfway(c, readFileSync(path));
    if (COMPRESSIBLE.test(path)) {
      c.header('Vary', 'Accept-Encoding');
      if (c.req.header('Accept-Encoding')?.includes('br')) {
        c.header('Content-Encoding', 'br');
        return c.body(compress(path, release.brotliQuality ?? 4));
      }
    }
    c.header('Accept-Ranges', 'bytes');
    return serveStatic<SiteEnv>({ path })(c, next);
  };
}

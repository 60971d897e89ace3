import { existsSync, readFileSync, statSync } from 'node:fs';
import { extname, join, resolve, sep } from 'node:path';
import { brotliCompressSync, constants } from 'node:zlib';
import type { Handler } from 'hono';
import { getMimeType } from 'hono/utils/mime';

/** What a deployment should send too: no inline script, and none that is evaluated. */
const CONTENT_SECURITY_POLICY = [
  "script-src 'self' https://www.googletagmanager.com https://www.google-analytics.com https://*.hotjar.com",
  "worker-src 'self' blob:",
  "object-src 'none'",
  "base-uri 'self'",
].join('; ');

const COMPRESSIBLE = /\.(css|html|js|json|mjs|svg)$/;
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

/** Serves a build as a web server would: compressed, and with the host page for every deep address. */
export function builtApp(folder: string, brotliQuality = 4): Handler {
  const root = resolve(folder);
  return (c) => {
    const asked = join(root, c.req.path);
    const isFile = asked.startsWith(root + sep) && existsSync(asked) && statSync(asked).isFile();
    const wantsPage = extname(asked) === '' || c.req.header('Accept')?.includes('text/html');
    const path = isFile ? asked : join(root, 'index.html');
    if (!(isFile || wantsPage) || !existsSync(path)) return c.text('Not found', 404);

    c.header('Content-Type', getMimeType(path) ?? 'application/octet-stream');
    c.header('Cache-Control', HASHED.test(path) ? 'max-age=31536000, immutable' : 'no-cache');
    c.header('Content-Security-Policy', CONTENT_SECURITY_POLICY);
    if (!COMPRESSIBLE.test(path) || !c.req.header('Accept-Encoding')?.includes('br')) return c.body(readFileSync(path));
    c.header('Content-Encoding', 'br');
    return c.body(compress(path, brotliQuality));
  };
}

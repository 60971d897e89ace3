import type { Hono } from 'hono';
import { cors } from 'hono/cors';
import type { SiteEnv } from './routers';

/** The origins from which the native shells serve the app. */
const SHELL_ORIGINS = ['https://localhost', 'capacitor://localhost'];
/** The headers that the app may send both to the API and to the file storage. */
const COMMON_HEADERS = [
  'Accept-Language',
  'Content-Type',
  'X-ONESIGNAL-USER-ID',
  'X-PV-APP-ENTRY-POINT',
  'X-PV-Device-ID',
];

/**
 * Allows the cross-origin requests that docs/deployment.md requires, and requests to the simulated third-party
 * services.
 */
export function enableCors(app: Hono<SiteEnv>, appOrigin: string): void {
  const origin = [appOrigin, ...SHELL_ORIGINS];
  app.use(
    '/api/*',
    cors({
      origin,
      allowHeaders: [...COMMON_HEADERS, 'Authorization', 'OTPSignature'],
      exposeHeaders: ['Authorization', 'OTPSignature', 'page-total'],
      maxAge: 7200,
    }),
  );
  app.use('/storage/*', cors({ origin, allowMethods: ['POST'], allowHeaders: COMMON_HEADERS }));
  app.use(
    '/video-uploads/*',
    cors({ allowMethods: ['PUT'], allowHeaders: ['Content-Range', 'Content-Type'], exposeHeaders: ['Range'] }),
  );
  for (const path of ['/comet/*', '/streams/*']) app.use(path, cors());
}

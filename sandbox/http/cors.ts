import type { Hono } from 'hono';
import { cors } from 'hono/cors';
import type { SiteEnv } from './routers';

/** Where the apps from the store are served, inside their shells. */
const SHELLS = ['https://localhost', 'capacitor://localhost'];
/** The app names its device in every request, wherever that goes. */
const COMMON_HEADERS = [
  'Accept-Language',
  'Content-Type',
  'X-ONESIGNAL-USER-ID',
  'X-PV-APP-ENTRY-POINT',
  'X-PV-Device-ID',
];

/** Allows to pages of other origins what docs/deployment.md asks for, and what the hosted services allow. */
export function enableCors(app: Hono<SiteEnv>, appOrigin: string): void {
  const origin = [appOrigin, ...SHELLS];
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

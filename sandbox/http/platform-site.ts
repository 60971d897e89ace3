import { Hono, type Context, type MiddlewareHandler } from 'hono';
import { HTTPException } from 'hono/http-exception';
import * as features from '../features';
import type { Platform } from '../platform/platform';
import { settingsOf } from '../platform/settings';
import type { LoggedRequest } from '../platform/traffic';
import { enableCors } from './cors';
import { valueOr404, throwHttpError, requireLogin } from './requests';
import type { EventEnv, Routers, SiteEnv } from './routers';

const EVENT_PATH = '/api/apps/:app';
const EVENT_V2_PATH = '/api/v2/apps/:app';

/**
 * Sends a malformed response before cutting the connection, because browsers would resend a request that got no
 * response at all.
 */
async function cutConnection({ req, env }: Context<SiteEnv>): Promise<void> {
  await req.arrayBuffer();
  env.incoming.socket.end('No answer');
}

const applyFaults: MiddlewareHandler<SiteEnv> = async (c, next) => {
  const { pathname, search } = new URL(c.req.url);
  const isJson = c.req.header('Content-Type')?.includes('json');
  const request: LoggedRequest = {
    method: c.req.method,
    url: pathname + search,
    headers: c.req.header(),
    body: isJson ? await c.req.json().catch(() => undefined) : undefined,
  };
  const { traffic } = c.var.platform;
  const requestFailure = await traffic.interceptRequest(request);
  if (!requestFailure) await next();
  const failure = requestFailure ?? (await traffic.interceptResponse(request));
  if (failure?.status === 0) await cutConnection(c);
  if (failure) c.res = Response.json(failure.body, { status: failure.status || 500 });
  request.status = failure?.status ?? c.res.status;
};

const identifyUser: MiddlewareHandler<SiteEnv> = (c, next) => {
  const { logins } = c.var.platform;
  const token = c.req.header('Authorization')?.replace(/^Token /, '');
  const login = token ? logins.byToken(token) : logins.byDownloadToken(c.req.query('token') ?? '');
  // Don't reject the request that refreshes a token, because it still sends the expired token.
  if (token && !login && !c.req.path.endsWith('/refresh-token/')) throwHttpError(401, 'The token has expired.');
  const deviceId = c.req.header('X-PV-Device-ID');
  if (login && deviceId && !login.person.device_ids.includes(deviceId)) login.person.device_ids.push(deviceId);
  c.set('login', login);
  return next();
};

const findEvent: MiddlewareHandler<EventEnv> = (c, next) => {
  c.set('event', valueOr404(c.var.platform.findEvent(c.req.param('app') ?? '')));
  // Ignore credentials that belong to another event.
  if (c.var.login?.event !== c.var.event) c.set('login', undefined);
  return next();
};

const requireAccess: MiddlewareHandler<EventEnv> = (c, next) => {
  if (settingsOf(c.var.event).privacy !== 'public') requireLogin(c);
  const { awaitsSecondFactor, otpSignature } = c.var.login ?? {};
  // A request without an `Authorization` header is a file link that the browser has opened. The link's URL contains a
  // download token, so the request needs no signature.
  const isVerified = !otpSignature || !c.req.header('Authorization') || c.req.header('OTPSignature') === otpSignature;
  if (awaitsSecondFactor || !isVerified) throwHttpError(403, 'A second factor is required.');
  return next();
};

/** Records a defect, which fails the test, if the app calls an endpoint that doesn't exist, or if a handler throws. */
export function reportDefects(app: Hono<SiteEnv>, { traffic }: Platform): void {
  app.all('/api/*', (c) => {
    traffic.defects.push(`The sandbox has no endpoint ${c.req.method} ${c.req.path}`);
    return throwHttpError(404, 'No such endpoint.');
  });
  app.onError((error, c) => {
    if (error instanceof HTTPException) return error.getResponse();
    console.error(error);
    traffic.defects.push(`${c.req.method} ${c.req.path} threw: ${error.message}`);
    return c.json({ detail: 'Server error.' }, 500);
  });
}

/** Returns the platform's web server, with the endpoints of all features. */
export function createPlatformSite(platform: Platform): Hono<SiteEnv> {
  const app = new Hono<SiteEnv>();
  app.use((c, next) => {
    c.set('platform', platform);
    return next();
  });
  enableCors(app, platform.origin);
  for (const path of ['/api/*', '/storage/*', '/streams/*', '/video-uploads/*']) app.use(path, applyFaults);
  app.use('/api/*', identifyUser);
  app.use(`${EVENT_PATH}/*`, findEvent);
  app.use(`${EVENT_V2_PATH}/*`, findEvent);

  const routers: Routers = {
    api: new Hono(),
    open: new Hono(),
    openV2: new Hono(),
    root: new Hono(),
    site: new Hono(),
  };
  for (const registerEndpoints of Object.values(features)) registerEndpoints(routers);

  const mount = (prefix: string, { routes }: Pick<Hono, 'routes'>) => {
    // Don't use Hono's `route()`. It would register the path "/" as the prefix without a trailing slash.
    for (const { method, path, handler } of routes) app.on(method, prefix + path, handler);
  };
  mount(EVENT_PATH, routers.open);
  mount(EVENT_V2_PATH, routers.openV2);
  mount('/api', routers.root);
  app.use(`${EVENT_PATH}/*`, requireAccess);
  mount(EVENT_PATH, routers.api);
  mount('', routers.site);

  reportDefects(app, platform);
  return app;
}

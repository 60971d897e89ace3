import type { HttpBindings } from '@hono/node-server';
import type { Hono } from 'hono';
import type { SandboxEvent } from '../platform/event';
import type { Login } from '../platform/logins';
import type { Platform } from '../platform/platform';

export interface SiteEnv {
  Bindings: HttpBindings;
  Variables: { platform: Platform; login: Login | undefined };
}

export interface EventEnv extends SiteEnv {
  Variables: SiteEnv['Variables'] & { event: SandboxEvent };
}

/** The routers to which features add their endpoints. */
export interface Routers {
  /** Under `/api/apps/{app}`, for users with access to the event. */
  api: Hono<EventEnv>;
  /** Under `/api/apps/{app}`, also for users without access to the event. */
  open: Hono<EventEnv>;
  /** Like `open`, under `/api/v2/apps/{app}`. */
  openV2: Hono<EventEnv>;
  /** Under `/api`, for endpoints that belong to no event. */
  root: Hono<SiteEnv>;
  /** Everything outside the API, at all of the server's host names. Put third parties' pages under `/outside/`. */
  site: Hono<SiteEnv>;
}

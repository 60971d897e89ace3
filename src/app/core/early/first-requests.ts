import type { ApiPath } from '../api/api-path';

/** Sends a request of the event's interface before the app is there. Never settles if it fails. */
export type AskEarly = <T>(path: ApiPath, query?: Record<string, string>) => Promise<T>;

/**
 * What a page asks for first, in its order. What it returns stays on the device, also after a logout, and is given to it
 * at the next visit: so nothing personal, and little.
 */
export type FirstRequests = (
  ask: AskEarly,
  moduleId: number,
  address: URLSearchParams,
  lastTime: unknown,
) => Promise<unknown>;

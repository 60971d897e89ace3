import type { ApiPath } from '../api/api-path';

/** Sends a request of the event's interface before the app is there. Never settles if it fails. */
export type AskEarly = <T>(path: ApiPath, query?: Record<string, string>) => Promise<T>;

/**
 * Sends what a page asks for first, in the page's own order. What the function returns is stored on the device and
 * given to it at the next visit, as `lastTime`. It outlives a logout, so it must be small and not personal.
 */
export type FirstRequests = (
  ask: AskEarly,
  moduleId: number,
  address: URLSearchParams,
  lastTime: unknown,
) => Promise<unknown>;

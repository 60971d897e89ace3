import type { ApiPath } from '../http/api-path';

/** Sends an API request before the app has started. The promise never settles if the request fails. */
export type Prefetch = <T>(path: ApiPath, query?: Record<string, string>) => Promise<T>;

/**
 * Sends a page's first requests, in the same order as the page itself. The result is stored on the device, and passed
 * to the next visit as `previousResult`. Keep the result small and free of personal data, because a logout doesn't
 * delete it.
 */
export type FirstRequests = (
  prefetch: Prefetch,
  moduleId: number,
  query: URLSearchParams,
  previousResult: unknown,
) => Promise<unknown>;

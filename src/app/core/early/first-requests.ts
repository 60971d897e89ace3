import type { ApiPath } from '../api/api-path';

/** Sends a request of the event's interface before the app is there. Never settles if it fails. */
export type AskEarly = <T>(path: ApiPath, query?: Record<string, string>) => Promise<T>;

/** What a page asks for first, in its order. */
export type FirstRequests = (ask: AskEarly, moduleId: number, address: URLSearchParams) => Promise<unknown>;

// `early.ts` sends the first page's requests long before the app has started. The app takes the responses from here.

interface ResponseData {
  body: unknown;
  headers: [string, string][];
  status: number;
}

/** Resolves to `undefined` if the request has failed. The app then sends the request itself. */
export type PrefetchedResponse = Promise<ResponseData | undefined>;

interface CacheEntry {
  response: PrefetchedResponse;
  /** Set when the promise has settled, so that the app can render the page synchronously. */
  settled?: ResponseData;
  /** `Infinity` until the response arrives. A pending request doesn't expire, because its response will be new. */
  receivedAt: number;
}

const MAX_AGE_MS = 20_000;

const globals = globalThis as { prefetchedResponses?: Map<string, CacheEntry> };

/** The key contains the language and credentials, because a response is valid only for the same language and user. */
function cacheKey(url: string, language: string | null | undefined, authorization: string | null | undefined): string {
  const { origin, pathname, searchParams } = new URL(url, location.href);
  searchParams.delete('cacheBuster');
  return JSON.stringify([origin, pathname, [...searchParams], language ?? null, authorization ?? null]);
}

/** Stores a response for the app. The returned function tells whether the app has taken it. */
export function storePrefetchedResponse(
  url: string,
  headers: Record<string, string>,
  response: PrefetchedResponse,
): () => boolean {
  const cache = (globals.prefetchedResponses ??= new Map<string, CacheEntry>());
  const key = cacheKey(url, headers['Accept-Language'], headers['Authorization']);
  const entry: CacheEntry = { response, receivedAt: Infinity };
  cache.set(key, entry);
  void response.then((settled) => Object.assign(entry, { settled, receivedAt: Date.now() }));
  return () => cache.get(key) !== entry;
}

/** Returns each response only once. If the app sends the same request again, it needs new data. */
export function takePrefetchedResponse(
  url: string,
  language: string | null,
  authorization: string | null,
): PrefetchedResponse | ResponseData | undefined {
  if (!globals.prefetchedResponses?.size) return undefined;
  const key = cacheKey(url, language, authorization);
  const entry = globals.prefetchedResponses.get(key);
  globals.prefetchedResponses.delete(key);
  return entry && Date.now() - entry.receivedAt < MAX_AGE_MS ? (entry.settled ?? entry.response) : undefined;
}

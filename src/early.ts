// The first script in `index.html`. It is small, and runs long before the app. From the URL, it derives what the page
// needs, and prefetches the configuration, the page's code and the first responses from the server.
import { apiPath, encodeSegment, parseId, renderPath, type ApiPath } from '@core/api/http/api-path';
import { BYPASS_WORKER } from '@core/api/http/bypass-worker';
import { DEVICE_HEADERS, entryPointOf } from '@core/api/http/device-headers';
import type { Prefetch } from '@core/api/prefetch/first-requests';
import { storePrefetchedResponse, type PrefetchedResponse } from '@core/api/prefetch/prefetched-responses';
import type { AppSettings } from '@core/app/app-settings.model';
import { chooseLanguage } from '@core/app/i18n/choose-language';
import { isIssuedBy } from '@core/authentication/issued-by';
import { findOtpSignature } from '@core/authentication/otp-signature';
import { SSO_TOKEN_PARAM } from '@core/authentication/sso-token';
import { tokenHeader } from '@core/authentication/token-header';
import { stopStartWatchdog, reloadWhenAvailable } from '@core/device/scripts/reload-when-available';
import { AUTH_STORAGE_KEYS } from '@core/device/storage/auth-storage-keys';
import { fromRecordText, toRecordText } from '@core/device/storage/record-text';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import type { AppModuleRecord } from '@core/navigation/modules/module.model';
import { MODULE_ROUTE_PATHS, ROOT_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { deviceLanguage } from '@core/util/text/device-language';
import { randomUuid } from '@core/util/text/random-uuid';
import { prefetcherFor } from '@shell/routes/first-requests';

/**
 * Inserted by the build. `frame` lists the layout's scripts. `places` are the indexes of a page's scripts in `files`.
 */
declare const SCRIPTS: [main: string, frame: string[], files: string[], pages: [page: string, places: number[]][]];

/**
 * The delay until `ensureMain` requests the main script again. Usually, the first request has succeeded by then, so the
 * browser doesn't download the script again.
 */
const MAIN_RETRY_DELAY_MS = 2000;
/** The time after which the app resends a request without a response. */
const APP_RESENDS_AFTER_MS = 20_000;

const [main, frame, files, pages] = SCRIPTS;
/** The URL segment of each type of module. */
const KINDS: Partial<Record<string, string>> = MODULE_ROUTE_PATHS;
// From now on, this script ensures that the app starts, instead of the watchdog in `index.html`.
stopStartWatchdog();
// The segments of the URL, such as "demo", "modules", "2", "agenda" and "list", or "demo", "user" and "notes".
const [, app = '', area = '', idOrPage = '', kind = '', subpage = ''] = location.pathname.split('/');
const search = new URLSearchParams(location.search);

/**
 * Whether the user returns from an identity provider. The app must then complete the login before it opens a page, so
 * neither the home page nor the login page is prefetched.
 */
const isSigningOn = search.has(SSO_TOKEN_PARAM);

const hasWorker = !!(navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller;
/**
 * Resolves when the page's code may be fetched. On a first visit, this is when the main script has loaded. An earlier
 * fetch would slow down the app's own script, which loads in parallel and takes a little longer.
 */
const codeIsDue = new Promise<void>((resolve) => {
  if (hasWorker) resolve();
  else
    new PerformanceObserver((entries, observer) => {
      if (!entries.getEntries().some(({ name }) => name.endsWith(main))) return;
      observer.disconnect();
      resolve();
    }).observe({ type: 'resource', buffered: true });
});

async function fetchCode(hrefs: string[]): Promise<void> {
  await codeIsDue;
  for (const href of hrefs)
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));
}

/** Prefetches the code of a page. Uses the first of the given names for which there is a page. */
function fetchPage(...names: string[][]): void {
  const byPage = new Map(pages);
  const places = names.map((name) => byPage.get(name.join('/'))).find(Boolean) ?? [];
  void fetchCode(places.flatMap((place) => files[place] ?? []));
}

function read(key: string): unknown {
  const text = localStorage.getItem(key);
  return text ? fromRecordText(text) : undefined;
}

const store = (key: string, value: unknown) => localStorage.setItem(key, toRecordText(value));

const isOpen = START_STORAGE_KEYS.isOpenToAll(app);

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

const portalOf = () => (read(START_STORAGE_KEYS.portal(app)) as { portal?: string } | undefined)?.portal;

/** Returns the device headers that the app also adds to its own requests. */
function commonHeaders(): Record<string, string> {
  const deviceId = textOf(read(START_STORAGE_KEYS.deviceId)) ?? randomUuid();
  store(START_STORAGE_KEYS.deviceId, deviceId);
  const entryPoint = entryPointOf(app, read(START_STORAGE_KEYS.container) === app, portalOf());
  return { [DEVICE_HEADERS.deviceId]: deviceId, [DEVICE_HEADERS.entryPoint]: entryPoint };
}

const fetchResponse = (url: string, headers: Record<string, string>): PrefetchedResponse =>
  // Bypasses the browser's cache, like the app's own requests.
  fetch(url, { cache: 'no-store', headers })
    .then(async (response) =>
      response.ok
        ? { body: (await response.json()) as unknown, headers: [...response.headers], status: response.status }
        : undefined,
    )
    .catch(() => undefined);

const NEVER_SETTLES = new Promise<never>(() => undefined);

/**
 * Whether the app has used a prefetched response. The app then sends all further requests itself, and this script sends
 * none.
 */
let hasAppTakenOver = () => false;

const createPrefetch =
  (apiUrl: string, headers: Record<string, string>): Prefetch =>
  async <T>(path: ApiPath, query?: Record<string, string>): Promise<T> => {
    if (hasAppTakenOver()) return NEVER_SETTLES;
    const url = `${apiUrl}apps/${encodeSegment(app)}${renderPath(path)}${query ? `?${new URLSearchParams(query)}` : ''}`;
    const response = fetchResponse(url, headers);
    hasAppTakenOver = storePrefetchedResponse(url, headers, response);
    return ((await response)?.body as T) ?? NEVER_SETTLES;
  };

/** Returns headers with the user's credentials and language, or `undefined` if the user must log in first. */
async function findUserHeaders(apiUrl: string, settings: Promise<AppSettings>) {
  const login = read(AUTH_STORAGE_KEYS.appUserAuthInfo(app)) as
    { auth?: { token?: string }; api_url?: string } | undefined;
  const token = login && isIssuedBy(apiUrl, login) ? login.auth?.token : undefined;
  const signature = token && findOtpSignature(read, apiUrl, app, portalOf());
  let language = textOf(read(START_STORAGE_KEYS.language(app)));
  // Waits for the event's settings only if necessary. After a first visit, the device usually knows the language, and
  // whether the event is public.
  if (!language || !(token || read(isOpen))) {
    const { languages, privacy } = await settings;
    if (!token && privacy !== 'public') return undefined;
    const offered = languages.map(({ language_code }) => language_code);
    language = chooseLanguage(offered, language, navigator.languages);
  }
  return {
    ...(language && { 'Accept-Language': language }),
    ...(token && tokenHeader(token)),
    ...(signature && { OTPSignature: signature }),
  };
}

async function prefetchModule(
  prefetch: Prefetch,
  moduleId: number,
  kind: string,
  query = new URLSearchParams(),
): Promise<void> {
  const record = START_STORAGE_KEYS.firstRequests(app, moduleId);
  const result = await prefetcherFor(kind, subpage)?.(prefetch, moduleId, query, read(record));
  if (result) store(record, result);
}

/**
 * At the event's own URL, prefetches its home module. Starts with the home module of the last visit, because the
 * settings may still be loading. Excludes events with a passcode, because they may ask for the passcode before they
 * open a page.
 */
async function prefetchHomePage(prefetch: Prefetch, settings: Promise<AppSettings>, startedAt: number): Promise<void> {
  const homeRecord = START_STORAGE_KEYS.home(app);
  // The app has used the prefetched settings by now, but can't request the home module yet, so this script continues to
  // prefetch. But if the settings took too long, the app has requested them itself, and may be ahead of this script.
  const continuePrefetching = () => (hasAppTakenOver = () => performance.now() - startedAt > APP_RESENDS_AFTER_MS);
  const openHome = async (id: number, knownType?: string) => {
    const module = prefetch<AppModuleRecord>(apiPath`/modules/${id}/`);
    const kind = KINDS[knownType ?? (await module).type];
    if (!kind) return;
    fetchPage([ROUTE_PATHS.module, kind]);
    continuePrefetching();
    await prefetchModule(prefetch, id, kind);
    const { type } = await module;
    const { homepage, toggle_passcode } = await settings;
    if (homepage?.id === id && !toggle_passcode) store(homeRecord, { id, type });
  };
  const last = read(homeRecord) as { id?: number; type?: string } | null | undefined;
  // Removes the stored home module until it has loaded again. So if organisers have deleted the module, the next visit
  // doesn't request it.
  localStorage.removeItem(homeRecord);
  if (last?.id) openHome(last.id, last.type).catch(() => undefined);
  const { homepage, toggle_passcode } = await settings;
  if (!homepage || toggle_passcode || homepage.id === last?.id) return;
  continuePrefetching();
  await openHome(homepage.id);
}

async function prefetchResponses(apiUrl: string): Promise<void> {
  const startedAt = performance.now();
  const headers = commonHeaders();
  const settings = createPrefetch(apiUrl, headers)<AppSettings>(apiPath`/`);
  void settings.then(({ privacy }) => store(isOpen, privacy === 'public'));

  const userHeaders = await findUserHeaders(apiUrl, settings);
  if (!userHeaders) {
    if (!isSigningOn) fetchPage([ROUTE_PATHS.login]);
    return;
  }
  const prefetch = createPrefetch(apiUrl, { ...headers, ...userHeaders });
  // Prefetches the user's own record, which the app needs before it opens a page.
  if (userHeaders.Authorization) void prefetch(apiPath`/edit-profile/`);

  const moduleId = parseId(idOrPage);
  if (area === ROUTE_PATHS.module && moduleId !== undefined) await prefetchModule(prefetch, moduleId, kind, search);
  else if (!area && !isSigningOn) await prefetchHomePage(prefetch, settings, startedAt);
}

const configUrl = `${location.origin}/${app}/assets/data/appConfig.json?cacheBuster=${Date.now()}`;
const config = fetchResponse(configUrl, BYPASS_WORKER);
storePrefetchedResponse(configUrl, BYPASS_WORKER, config);

async function prefetchFromServer(): Promise<void> {
  if (!app || Object.values<string>(ROOT_ROUTE_PATHS).includes(app)) return;
  // Stores the API's URL for each event, because events may have different servers.
  const record = START_STORAGE_KEYS.apiUrl(app);
  const storedUrl = textOf(read(record));
  if (storedUrl) prefetchResponses(storedUrl).catch(() => undefined);
  const apiUrl = ((await config)?.body as { API_URL?: string } | undefined)?.API_URL;
  if (!apiUrl) return;
  store(record, apiUrl);
  if (!storedUrl) await prefetchResponses(apiUrl);
}

// Ignores errors, because the app itself sends every request that fails here.
prefetchFromServer().catch(() => undefined);

/**
 * Requests the main script again, because the first request may have been lost. If the script has already loaded, the
 * browser doesn't run it again.
 */
async function ensureMain(): Promise<void> {
  const failure = () =>
    import(new URL(main, document.baseURI).href).then(
      () => undefined,
      (error: unknown) => error,
    );
  const first = await failure();
  const second = await failure();
  // If both errors are the same, the script has loaded but fails to run, such as in an outdated browser.
  if (second && second !== first) await reloadWhenAvailable(second);
}
setTimeout(() => void ensureMain(), MAIN_RETRY_DELAY_MS);

void fetchCode(frame);
fetchPage([area, kind, subpage], [area, kind], [area, idOrPage], [area]);

// Formats a date while the requests are pending. The first date is slow to format, because the browser must load its
// language and time zone data.
if (!hasWorker)
  queueMicrotask(() => new Intl.DateTimeFormat(deviceLanguage(), { dateStyle: 'full', timeStyle: 'short' }).format());

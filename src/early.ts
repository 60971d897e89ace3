// The host page's first script: small, alone, and run long before the app. It asks for everything that the opened page
// will need, going by the address: the configuration, the page's code, and its first answers from the server.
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

/** The build writes these in. */
declare const SCRIPTS: [main: string, frame: string[], files: string[], pages: [page: string, places: number[]][]];

/** When the main script is asked for once more. By then it has usually come, and asking again costs nothing. */
const MAIN_IS_DUE_MS = 2000;
/** When the app sends a request again that has got no answer. */
const APP_RESENDS_AFTER_MS = 20_000;

const [main, frame, files, pages] = SCRIPTS;
/** What an address calls each type of module. */
const KINDS: Partial<Record<string, string>> = MODULE_ROUTE_PATHS;
// From here on, this script makes sure that the app starts, in place of the host page's own watch.
stopStartWatchdog();
// Such as "demo", "modules", "2", "agenda" and "list", or "demo", "user" and "notes".
const [, app = '', area = '', idOrPage = '', kind = '', subpage = ''] = location.pathname.split('/');
const search = new URLSearchParams(location.search);

/** An identity provider has sent the user back, whose login is still to come. */
const isSigningOn = search.has(SSO_TOKEN_PARAM);

const hasWorker = !!(navigator.serviceWorker as ServiceWorkerContainer | undefined)?.controller;
/**
 * On a first visit, the rest would slow down the app's own script, which takes about a quarter longer than the main
 * one. Asked for a third of the way through that quarter, it follows without a gap.
 */
const codeIsDue = new Promise<void>((resolve) => {
  if (hasWorker) resolve();
  else
    new PerformanceObserver((arrived, observer) => {
      const script = arrived.getEntries().find(({ name }) => name.endsWith(main));
      if (!script) return;
      observer.disconnect();
      setTimeout(resolve, script.duration / 12);
    }).observe({ type: 'resource', buffered: true });
});

async function fetchCode(hrefs: string[]): Promise<void> {
  await codeIsDue;
  for (const href of hrefs)
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));
}

/** The first of these names that is a page's counts. */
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

/** The same headers as the app's own requests will have. */
function commonHeaders(): Record<string, string> {
  const deviceId = textOf(read(START_STORAGE_KEYS.deviceId)) ?? randomUuid();
  store(START_STORAGE_KEYS.deviceId, deviceId);
  const entryPoint = entryPointOf(app, read(START_STORAGE_KEYS.container) === app, portalOf());
  return { [DEVICE_HEADERS.deviceId]: deviceId, [DEVICE_HEADERS.entryPoint]: entryPoint };
}

const fetchResponse = (url: string, headers: Record<string, string>): PrefetchedResponse =>
  // Without the browser's cache, like the app's own requests.
  fetch(url, { cache: 'no-store', headers })
    .then(async (response) =>
      response.ok
        ? { body: (await response.json()) as unknown, headers: [...response.headers], status: response.status }
        : undefined,
    )
    .catch(() => undefined);

const NEVER_SETTLES = new Promise<never>(() => undefined);

/** Once the app has come for an answer, it sends the others itself. What is asked for here then gets none. */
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

/** The headers that name the user and their language, or nothing where they have to log in first. */
async function findUserHeaders(apiUrl: string, settings: Promise<AppSettings>) {
  const login = read(AUTH_STORAGE_KEYS.appUserAuthInfo(app)) as
    { auth?: { token?: string }; api_url?: string } | undefined;
  const token = login && isIssuedBy(apiUrl, login) ? login.auth?.token : undefined;
  const signature = token && findOtpSignature(read, apiUrl, app, portalOf());
  let language = textOf(read(START_STORAGE_KEYS.language(app)));
  // After a first visit, the device knows the language and whether the event is open to all. Then it need not wait for
  // the settings.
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
 * The event's own address leads to its home module, which is the last visit's as long as the settings name no other. An
 * event with a passcode may ask for that first.
 */
async function prefetchHomePage(prefetch: Prefetch, settings: Promise<AppSettings>, startedAt: number): Promise<void> {
  const homeRecord = START_STORAGE_KEYS.home(app);
  // The app has come for the settings by the time that they name the home module, but is not ready to ask for that. If
  // they take too long, it has asked for them again, and may be.
  const stayAhead = () => (hasAppTakenOver = () => performance.now() - startedAt > APP_RESENDS_AFTER_MS);
  const openHome = async (id: number, knownType?: string) => {
    const module = prefetch<AppModuleRecord>(apiPath`/modules/${id}/`);
    const kind = KINDS[knownType ?? (await module).type];
    if (!kind) return;
    fetchPage([ROUTE_PATHS.module, kind]);
    stayAhead();
    await prefetchModule(prefetch, id, kind);
    const { type } = await module;
    const { homepage, toggle_passcode } = await settings;
    if (homepage?.id === id && !toggle_passcode) store(homeRecord, { id, type });
  };
  const last = read(homeRecord) as { id?: number; type?: string } | null | undefined;
  // If it has gone since, it is asked for only this once.
  localStorage.removeItem(homeRecord);
  if (last?.id) openHome(last.id, last.type).catch(() => undefined);
  const { homepage, toggle_passcode } = await settings;
  if (!homepage || toggle_passcode || homepage.id === last?.id) return;
  stayAhead();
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
  // The app lets nobody in before it has their own record.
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
  // Each event may have a server of its own.
  const record = START_STORAGE_KEYS.apiUrl(app);
  const known = textOf(read(record));
  if (known) prefetchResponses(known).catch(() => undefined);
  const apiUrl = ((await config)?.body as { API_URL?: string } | undefined)?.API_URL;
  if (!apiUrl) return;
  store(record, apiUrl);
  if (!known) await prefetchResponses(apiUrl);
}

// The app asks for itself whatever is missing here.
prefetchFromServer().catch(() => undefined);

/** Asks again for the main script, which hall wifi may have lost. If it is there already, it does not run twice. */
async function ensureMain(): Promise<void> {
  const failure = () =>
    import(new URL(main, document.baseURI).href).then(
      () => undefined,
      (error: unknown) => error,
    );
  const first = await failure();
  const second = await failure();
  // The same error again means that the script is there, and fails as it runs, as in a browser that is too old.
  if (second && second !== first) await reloadWhenAvailable(second);
}
setTimeout(() => void ensureMain(), MAIN_IS_DUE_MS);

void fetchCode(frame);
fetchPage([area, kind, subpage], [area, kind], [area, idOrPage], [area]);

// The first date is slow, as the browser loads its tables of languages and time zones. Once all questions are on their
// way, there is time for that.
if (!hasWorker)
  queueMicrotask(() => new Intl.DateTimeFormat(deviceLanguage(), { dateStyle: 'full', timeStyle: 'short' }).format());

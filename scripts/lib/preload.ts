// Left to itself, a first visit learns of its code in waves: the main script, then the page's chunk, then that chunk's
// imports. A small script in the host page asks for all of them at once, going by the address that was opened,
// and for the configuration file, which `AppConfigService` then finds waiting.
import { readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS, ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';

export interface BuiltScripts {
  main: string;
  frame: string;
  /** The other files that the code of a source file needs. */
  filesFor: (source: string) => string[];
}

const ROUTES_FOLDER = 'src/app/shell/routes';
const ROUTE_TABLES: [prefix: string, file: string, segments: Record<string, string>][] = [
  ['', 'page.routes.ts', ROUTE_PATHS],
  [`${ROUTE_PATHS.module}/`, 'module.routes.ts', { ...MODULE_ROUTE_PATHS, ...MODULE_SUBPAGE_PATHS }],
  [`${ROUTE_PATHS.user}/`, 'user.routes.ts', USER_ROUTE_PATHS],
];
const LAZY_PAGE = /lazyPage\(\w+\.(\w+), \(\) => import\('([^']+)'\)/g;

/** The source file behind each address: "modules/agenda", "user/notes", "login". */
function pageSources(): [page: string, source: string][] {
  return ROUTE_TABLES.flatMap(([prefix, file, segments]) =>
    [...readFileSync(join(ROUTES_FOLDER, file), 'utf8').matchAll(LAZY_PAGE)].map(
      ([, key = '', from = '']): [string, string] => [
        prefix + (segments[key] ?? key),
        `${from.startsWith('@') ? from.replace('@', 'src/app/') : posix.join(ROUTES_FOLDER, from)}.ts`,
      ],
    ),
  );
}

export function preloadScript({ main, frame, filesFor }: BuiltScripts): string {
  const pages = pageSources().map(([page, source]) => [page, filesFor(source)] as const);
  const files = [...new Set(pages.flatMap(([, needed]) => needed))];
  const places = pages.map(([page, needed]) => [page, needed.map((file) => files.indexOf(file))]);
  return `const files = ${JSON.stringify(files)};
const pages = new Map(${JSON.stringify(places)});
const [, app, first, second, third, fourth] = location.pathname.split('/');
const config = location.origin + '/' + app + '/assets/data/appConfig.json?cacheBuster=' + Date.now();
globalThis.earlyConfig = fetch(config, { headers: { 'ngsw-bypass': 'true' } })
  .then((answer) => (answer.ok ? answer.json() : undefined))
  .catch(() => undefined);

const page = pages.get([first, third, fourth].join('/')) ?? pages.get(first + '/' + third) ?? pages.get(first + '/' + second) ?? pages.get(first) ?? [];
function preload() {
  for (const href of ['${frame}', ...page.map((place) => files[place])]) {
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));
  }
}
// Where the main script has to be downloaded, the rest would only take the line from it. It travels while that runs.
if (navigator.serviceWorker?.controller) preload();
else {
  new PerformanceObserver((arrived, observer) => {
    if (!arrived.getEntries().some(({ name }) => name.endsWith('${main}'))) return;
    observer.disconnect();
    preload();
  }).observe({ type: 'resource', buffered: true });
}

// The first date that a browser formats costs it the tables of languages and time zones. Now it has time to spare.
new Intl.DateTimeFormat(navigator.language, { dateStyle: 'full', timeStyle: 'short' }).format();
`;
}

// Left to itself, a first visit learns of its code in waves: the main script, then the page's chunk, then that chunk's
// imports. A small script in the host page asks for all of them at once, going by the address that was opened,
// and for the configuration file, which `AppConfigService` then finds waiting.
import { createHash } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';

interface Output {
  entryPoint?: string;
  imports: { path: string; kind: string }[];
}

const FRAME = 'src/app/shell/layout/app-page.component.ts';
const ROUTES_FOLDER = 'src/app/shell/routes';
const ROUTE_TABLES: [prefix: string, file: string, segments: Record<string, string>][] = [
  ['', 'page.routes.ts', ROUTE_PATHS],
  [`${ROUTE_PATHS.module}/`, 'module.routes.ts', MODULE_ROUTE_PATHS],
  [`${ROUTE_PATHS.user}/`, 'user.routes.ts', USER_ROUTE_PATHS],
];
const LAZY_PAGE = /lazyPage\(\w+\.(\w+), \(\) => import\('([^']+)'\)/g;

/** Has Chromium compile a script on another thread as it arrives, not on the page's as each function is first called. */
const COMPILE_HINT = '//# allFunctionsCalledOnLoad\n';

const sha1 = (text: string) => createHash('sha1').update(text).digest('hex');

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

/** The chunk that a source file starts, with all that it imports statically. */
function chunksOf(outputs: Record<string, Output>, source: string): string[] {
  const chunks = new Set(Object.keys(outputs).filter((name) => outputs[name]?.entryPoint === source));
  if (chunks.size === 0) console.warn(`${source} has no chunk of its own, so it is not preloaded.`);
  for (const chunk of chunks) {
    for (const { path, kind } of outputs[chunk]?.imports ?? []) if (kind === 'import-statement') chunks.add(path);
  }
  return [...chunks].filter((name) => name.startsWith('chunk-'));
}

function preloadScript(outputs: Record<string, Output>): string {
  const frame = chunksOf(outputs, FRAME);
  const pages = pageSources().map(([page, source]) => [page, chunksOf(outputs, source)] as const);
  const files = [...new Set([...frame, ...pages.flatMap(([, chunks]) => chunks)])];
  const places = (chunks: string[]) => chunks.map((chunk) => files.indexOf(chunk));
  return `const files = ${JSON.stringify(files)};
const pages = new Map(${JSON.stringify(pages.map(([page, chunks]) => [page, places(chunks)]))});
const [, app, first, second, third] = location.pathname.split('/');
const config = location.origin + '/' + app + '/assets/data/appConfig.json?cacheBuster=' + Date.now();
globalThis.earlyConfig = fetch(config, { headers: { 'ngsw-bypass': 'true' } })
  .then((answer) => (answer.ok ? answer.json() : undefined))
  .catch(() => undefined);
const page = pages.get(first + '/' + third) ?? pages.get(first + '/' + second) ?? pages.get(first) ?? [];
for (const place of new Set([...${JSON.stringify(places(frame))}, ...page])) {
  document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href: files[place] }));
}
`;
}

/** Adds the script to a build that was made with its statistics file, and tells the service worker of the changes. */
export function addPreloading(outputPath: string): void {
  const statistics = join(outputPath, 'browser-stats.json');
  const inApp = (file: string) => join(outputPath, 'browser', file);
  const script = preloadScript(
    (JSON.parse(readFileSync(statistics, 'utf8')) as { outputs: Record<string, Output> }).outputs,
  );
  const name = `preload-${sha1(script).slice(0, 8)}.js`;
  const hostPage = readFileSync(inApp('index.html'), 'utf8').replace(
    '</head>',
    `<script src="${name}" type="module" async></script></head>`,
  );
  const main = /main-[\w-]+\.js/.exec(hostPage)?.[0] ?? 'main.js';
  const written = {
    'index.html': hostPage,
    [name]: script,
    [main]: COMPILE_HINT + readFileSync(inApp(main), 'utf8'),
  };
  const worker = JSON.parse(readFileSync(inApp('ngsw.json'), 'utf8')) as {
    assetGroups: { urls: string[] }[];
    hashTable: Record<string, string>;
  };
  worker.assetGroups[0]?.urls.push(`/${name}`);
  for (const [file, content] of Object.entries(written)) {
    writeFileSync(inApp(file), content);
    worker.hashTable[`/${file}`] = sha1(content);
  }
  writeFileSync(inApp('ngsw.json'), JSON.stringify(worker));
  rmSync(statistics);
}

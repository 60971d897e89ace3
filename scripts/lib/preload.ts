// Left to itself, a first visit learns of its code in waves: the main script, then the page's chunk, then that chunk's
// imports. A small script in the host page asks for all of them at once, going by the address that was opened.
import { globSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { build } from 'rolldown';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS, ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';

export interface BuiltScripts {
  main: string;
  frame?: string[];
  /** The other files that the code of a source file needs. The development server does without it. */
  filesFor?: (source: string) => string[];
}

const ROUTES_FOLDER = 'src/app/shell/routes';
const ROUTE_TABLES: [prefix: string, file: string, segments: Record<string, string>][] = [
  ['', 'page.routes.ts', ROUTE_PATHS],
  [`${ROUTE_PATHS.module}/`, 'module.routes.ts', { ...MODULE_ROUTE_PATHS, ...MODULE_SUBPAGE_PATHS }],
  [`${ROUTE_PATHS.user}/`, 'user.routes.ts', USER_ROUTE_PATHS],
];
const LAZY_PAGE = /^\(\w+\.(\w+), \(\) => import\('([^']+)'\)/;

/** The source file behind each address: "modules/agenda", "user/notes", "login". */
function pageSources(): [page: string, source: string][] {
  const tables = ROUTE_TABLES.map(([, file]) => join(ROUTES_FOLDER, file));
  const strays = globSync('src/app/**/*.ts').filter(
    (path) => !tables.includes(path) && /(?<!function )\blazyPage\(/.test(readFileSync(path, 'utf8')),
  );
  if (strays.length > 0)
    throw new Error(
      `Move each lazyPage of ${strays.join(' and ')} to a table in ${ROUTES_FOLDER}, or its code cannot be asked for ahead.`,
    );
  return ROUTE_TABLES.flatMap(([prefix, file, segments]) => {
    const table = readFileSync(join(ROUTES_FOLDER, file), 'utf8');
    return table
      .split(/\blazyPage(?=\()/)
      .slice(1)
      .map((line): [string, string] => {
        const [, key = '', from = ''] = LAZY_PAGE.exec(line) ?? [];
        const segment = segments[key];
        if (!segment)
          throw new Error(
            `Write this as the other lines of ${file}, or its code cannot be asked for ahead: lazyPage${line}`,
          );
        const source = from.startsWith('@') ? from.replace('@', 'src/app/') : posix.join(ROUTES_FOLDER, from);
        return [prefix + segment, `${source}.ts`];
      });
  });
}

/** Bundles the host page's first script, with the files of the build that it is to fetch. */
export async function firstScript({ main, frame = [], filesFor }: BuiltScripts): Promise<string> {
  const needs = filesFor ? pageSources().map(([page, source]) => [page, filesFor(source)] as const) : [];
  const files = [...new Set(needs.flatMap(([, needed]) => needed))];
  const pages = needs.map(([page, needed]) => [page, needed.map((file) => files.indexOf(file))]);
  const { output } = await build({
    input: 'src/early.ts',
    tsconfig: 'tsconfig.json',
    write: false,
    transform: { define: { SCRIPTS: JSON.stringify([main, frame, files, pages]) } },
    output: { minify: true },
  });
  return output[0].code;
}

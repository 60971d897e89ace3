// Without preloading, a first visit fetches its code in three steps: the main script, then the page's chunk, then that
// chunk's imports. A small script in `index.html` fetches all of them in parallel, depending on the URL.
import { globSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { MODULE_ROUTE_PATHS, MODULE_SUBPAGE_PATHS, ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { build } from 'rolldown';
import ts from 'typescript';

export interface BuiltScripts {
  main: string;
  frame?: string[];
  /**
   * Returns the names of the scripts that a source file needs, except those that are loaded at startup. Absent on the
   * development server, which preloads no pages.
   */
  filesFor?: (source: string) => string[];
}

const ROUTES_FOLDER = 'src/app/shell/routes';
const ROUTE_TABLES: [prefix: string, file: string, segments: Record<string, string>][] = [
  ['', 'page.routes.ts', ROUTE_PATHS],
  [`${ROUTE_PATHS.module}/`, 'module.routes.ts', { ...MODULE_ROUTE_PATHS, ...MODULE_SUBPAGE_PATHS }],
  [`${ROUTE_PATHS.user}/`, 'user.routes.ts', USER_ROUTE_PATHS],
];

function findCalls(node: ts.Node, isWanted: (callee: ts.Expression) => boolean): ts.CallExpression[] {
  const calls = ts.isCallExpression(node) && isWanted(node.expression) ? [node] : [];
  ts.forEachChild(node, (child) => void calls.push(...findCalls(child, isWanted)));
  return calls;
}

/** The `lazyPage(path, () => import(…))` calls of a source file. */
function findLazyPages(file: string): ts.CallExpression[] {
  const parsed = ts.createSourceFile(file, readFileSync(file, 'utf8'), ts.ScriptTarget.Latest, true);
  return findCalls(parsed, (callee) => ts.isIdentifier(callee) && callee.text === 'lazyPage');
}

/** The source file of each page. Pages are named by their path within an event, such as "modules/agenda" or "login". */
function pageSources(): [page: string, source: string][] {
  const tables = ROUTE_TABLES.map(([, file]) => join(ROUTES_FOLDER, file));
  // Finds pages outside the route tables. They can only be in the shell, because other folders cannot import
  // `lazyPage`.
  const strays = globSync('src/app/shell/**/*.ts').filter(
    (path) => !tables.includes(path) && findLazyPages(path).length > 0,
  );
  if (strays.length > 0)
    throw new Error(
      `Move each lazyPage of ${strays.join(' and ')} to a table in ${ROUTES_FOLDER}, or its code cannot be preloaded.`,
    );
  return ROUTE_TABLES.flatMap(([prefix, file, segments]) =>
    findLazyPages(join(ROUTES_FOLDER, file)).map((call): [string, string] => {
      const [path] = call.arguments;
      const segment = path && ts.isPropertyAccessExpression(path) && segments[path.name.text];
      const [load] = findCalls(call, (callee) => callee.kind === ts.SyntaxKind.ImportKeyword);
      const from = load?.arguments[0];
      if (!segment || !from || !ts.isStringLiteral(from))
        throw new Error(`Write this as the other pages of ${file}, or its code cannot be preloaded: ${call.getText()}`);
      const source = from.text.startsWith('@')
        ? from.text.replace('@', 'src/app/')
        : posix.join(ROUTES_FOLDER, from.text);
      return [prefix + segment, `${source}.ts`];
    }),
  );
}

/** Bundles the first script of `index.html`, with the names of the files that it preloads. */
export async function buildPreloadScript({ main, frame = [], filesFor }: BuiltScripts): Promise<string> {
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

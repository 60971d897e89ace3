// The compiler gives every piece that two pages share a file of its own, most of them under 1 KB, so that a page
// comes as about thirty requests. On hall wifi each costs a round trip. This pass bundles the built scripts once more:
// the frame and the small shared pieces become one file, and a page is left with a handful. What the app starts with
// becomes two, so that the framework is set up while the app's own part still travels.
import { createHash } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { build, type OutputChunk } from 'rolldown';
import { ChunkGraph } from './chunk-graph';
import { firstScript } from './preload';

const APP_SOURCE = 'src/app/shell/bootstrap.ts';
const FRAME_SOURCE = 'src/app/shell/layout/app-page.component.ts';
/** Most visits begin here. */
const FIRST_PAGE_SOURCE = 'src/app/features/agenda/agenda.routes.ts';
/** What the first page can do without, but later ones need without a network too. */
const LATER_SOURCES = ['src/app/shell/start/later-effects.ts', 'src/app/shell/menus/side-menu/side-menu.component.ts'];
/** Plays the picture of a failure, so the service worker has to know it by name. */
const PLAYER_SOURCE = 'lottie-web/build/player/lottie_light.js';
/** A few lines of the bundler's own, which nearly every script imports. */
const RUNTIME = 'rolldown-runtime';
/** A chunk below this size costs less than the request for it. */
const TINY_BYTES = 1000;
/** So does one below this size, if several others need it. */
const SMALL_BYTES = 3500;
const SEVERAL = 3;

/** The chunks of each script with a name of its own. One that is in several goes to the first. */
function namedGroups(graph: ChunkGraph): Record<string, Set<string>> {
  const main = graph.neededFor(graph.main);
  const app = graph.neededFor(graph.chunkOf(APP_SOURCE));
  const frame = graph.neededFor(graph.chunkOf(FRAME_SOURCE));
  const laterEntries = LATER_SOURCES.map((source) => graph.chunkOf(source));
  const later = new Set(laterEntries.flatMap((chunk) => [...graph.neededFor(chunk)]));

  // Pieces that cost less than a request travel together: with the frame those that most visits need.
  const pages = graph.lazyChunks.filter((chunk) => !laterEntries.includes(chunk));
  const uses = pages.flatMap((chunk) => [...graph.neededFor(chunk)]);
  const isCheap = (chunk: string) =>
    graph.bytesOf(chunk) < (uses.filter((used) => used === chunk).length < SEVERAL ? TINY_BYTES : SMALL_BYTES);
  const isThere = (chunk: string) => [main, app, frame].some((group) => group.has(chunk));
  const bringsLittle = (chunk: string) => [...graph.neededFor(chunk)].every((need) => isThere(need) || isCheap(need));
  const pieces = uses.filter((chunk) => !isThere(chunk) && bringsLittle(chunk));
  const firstPage = graph.neededFor(graph.chunkOf(FIRST_PAGE_SOURCE));

  return {
    main,
    app,
    frame: new Set([...frame, ...pieces.filter((chunk) => firstPage.has(chunk))]),
    pieces: new Set(pieces.filter((chunk) => !firstPage.has(chunk))),
    // No page may need the later script, which may be lost.
    shared: new Set([...later].filter((chunk) => uses.includes(chunk))),
    later,
    player: new Set([graph.chunkOf(PLAYER_SOURCE)]),
  };
}

async function bundle(folder: string, graph: ChunkGraph): Promise<OutputChunk[]> {
  const groups = namedGroups(graph);
  const { output } = await build({
    input: { main: join(folder, graph.main) },
    preserveEntrySignatures: 'allow-extension',
    write: false,
    treeshake: { moduleSideEffects: (id) => !graph.isIdle(basename(id)) },
    output: {
      entryFileNames: 'main-[hash].js',
      chunkFileNames: ({ name }) => `${name in groups || name === RUNTIME ? name : 'chunk'}-[hash].js`,
      codeSplitting: {
        includeDependenciesRecursively: false,
        groups: Object.entries(groups).map(([name, chunks]) => ({ name, test: (id) => chunks.has(basename(id)) })),
      },
      minify: { mangle: true, compress: false },
    },
  });
  return output.filter((file) => file.type === 'chunk');
}

/** Replaces the scripts of a build that was made with its statistics file, and has the host page preload them. */
export async function regroupScripts(outputPath: string): Promise<void> {
  const folder = join(outputPath, 'browser');
  const statistics = join(outputPath, 'browser-stats.json');
  const graph = new ChunkGraph(folder, statistics);
  const scripts = await bundle(folder, graph);

  /** The script that holds a chunk, and whatever the browser would learn of only from that script. */
  const scriptsFor = (chunk: string) => {
    const script = scripts.find(({ moduleIds }) => moduleIds.some((id) => basename(id) === chunk));
    if (!script) throw new Error(`${chunk} was lost in bundling.`);
    const needed = new Set([script.fileName]);
    for (const file of needed)
      scripts.find(({ fileName }) => fileName === file)?.imports.forEach((name) => needed.add(name));
    return [...needed];
  };
  const [main = ''] = scriptsFor(graph.main);
  const app = scriptsFor(graph.chunkOf(APP_SOURCE)).filter((file) => file !== main);
  const filesAfterApp = (source: string) =>
    scriptsFor(graph.chunkOf(source)).filter((file) => file !== main && !app.includes(file));
  const frame = filesAfterApp(FRAME_SOURCE);
  const filesFor = (source: string) => filesAfterApp(source).filter((file) => !frame.includes(file));
  const laterFiles = new Set(LATER_SOURCES.flatMap(filesFor));
  const preload = await firstScript({ main, frame, filesFor });
  const preloadFile = `preload-${createHash('sha1').update(preload).digest('hex').slice(0, 8)}.js`;
  const early = [
    `<script src="${preloadFile}" type="module" async></script>`,
    ...app.map((file) => `<link rel="modulepreload" href="${file}">`),
    ...Array.from(laterFiles, (file) => `<meta name="later-script" content="${file}">`),
  ];
  const hostPage = readFileSync(join(folder, 'index.html'), 'utf8')
    .replace(graph.main, main)
    .replace('</head>', `${early.join('')}</head>`);

  for (const chunk of graph.chunks) rmSync(join(folder, chunk));
  for (const { fileName, code } of scripts) writeFileSync(join(folder, fileName), code);
  writeFileSync(join(folder, preloadFile), preload);
  writeFileSync(join(folder, 'index.html'), hostPage);
  rmSync(statistics);
}

// The compiler puts each piece of code that two pages share into its own file, and most of these files are below 1 KB.
// A page would then need about thirty requests, and on slow wifi, each costs a round trip.
//
// This code therefore bundles the built scripts again. The layout and the small shared pieces become one file, and a
// page needs only a few more files. The code for startup becomes two files, so that the framework is initialised while
// the app's own code is still loading.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { build, type OutputChunk, type Plugin } from 'rolldown';
import { ChunkGraph } from './chunk-graph';
import { APP_SOURCE, LAYOUT_SOURCE, groupChunks } from './group-chunks';
import { buildPreloadScript } from './preload';
import { splitTexts } from './split-texts';
import { wrapImports } from './wrap-imports';

/** The bundler's own runtime: a few lines that nearly every script imports. */
const RUNTIME = 'rolldown-runtime';

const sourceMapOf = (script: string) => `${script}.map`;

/** Makes the source maps of the bundled scripts refer to the original source. */
const withSourceMaps: Plugin = {
  name: 'with-source-maps',
  load: (id) =>
    existsSync(sourceMapOf(id)) ? { code: readFileSync(id, 'utf8'), map: readFileSync(sourceMapOf(id), 'utf8') } : null,
};

async function bundle(folder: string, graph: ChunkGraph): Promise<OutputChunk[]> {
  const groups = groupChunks(graph);
  const workerConfig = readFileSync('ngsw-config.json', 'utf8');
  for (const name of ['preload', RUNTIME, ...Object.keys(groups)])
    if (!workerConfig.includes(`"/${name}-*.js"`))
      throw new Error(`Add "/${name}-*.js" to "start" or "offline" in ngsw-config.json, or the app lacks it offline.`);

  const { output } = await build({
    input: { main: join(folder, graph.main) },
    preserveEntrySignatures: 'allow-extension',
    write: false,
    checks: { bundlerTimings: false },
    plugins: [withSourceMaps, splitTexts, wrapImports((name) => ['main', 'app', RUNTIME].includes(name))],
    treeshake: { moduleSideEffects: (id) => !graph.isSideEffectFree(basename(id)) },
    output: {
      dir: folder,
      entryFileNames: 'main-[hash].js',
      chunkFileNames: ({ name }) => `${name in groups || name === RUNTIME ? name : 'chunk'}-[hash].js`,
      codeSplitting: {
        includeDependenciesRecursively: false,
        groups: Object.entries(groups).map(([name, chunks]) => ({ name, test: (id) => chunks.has(basename(id)) })),
      },
      minify: true,
      sourcemap: existsSync(sourceMapOf(join(folder, graph.main))) && 'hidden',
    },
  });
  return output.filter((file) => file.type === 'chunk');
}

/** Replaces the scripts of a build, and makes `index.html` preload them. The build must have a statistics file. */
export async function rebundleScripts(outputPath: string): Promise<void> {
  const folder = join(outputPath, 'browser');
  const statistics = join(outputPath, 'browser-stats.json');
  const graph = new ChunkGraph(folder, statistics);
  const scripts = await bundle(folder, graph);

  /**
   * Returns the script that contains a chunk, and the script's static imports, so that the browser can load all of them
   * in parallel.
   */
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
  const frame = filesAfterApp(LAYOUT_SOURCE);
  const filesFor = (source: string) => filesAfterApp(source).filter((file) => !frame.includes(file));
  const preload = await buildPreloadScript({ main, frame, filesFor });
  const preloadFile = `preload-${createHash('sha1').update(preload).digest('hex').slice(0, 8)}.js`;
  const early = [
    `<script src="${preloadFile}" type="module" async></script>`,
    ...app.map((file) => `<link rel="modulepreload" href="${file}">`),
  ];
  const indexHtml = readFileSync(join(folder, 'index.html'), 'utf8')
    .replace(graph.main, main)
    .replace('</head>', `${early.join('')}</head>`);

  for (const chunk of graph.chunks) {
    rmSync(join(folder, chunk));
    rmSync(sourceMapOf(join(folder, chunk)), { force: true });
  }
  // Keeps the source maps outside the served folder.
  const maps = join(outputPath, 'source-maps');
  mkdirSync(maps, { recursive: true });
  for (const { fileName, code, map } of scripts) {
    writeFileSync(join(folder, fileName), code);
    if (map) writeFileSync(sourceMapOf(join(maps, fileName)), map.toString());
  }
  writeFileSync(join(folder, preloadFile), preload);
  writeFileSync(join(folder, 'index.html'), indexHtml);
  rmSync(statistics);
}

// The compiler gives every piece that two pages share a file of its own, most of them under 1 KB, so that a page
// comes as about thirty requests. On hall wifi each costs a round trip. This pass bundles the built scripts once more:
// the frame and the small shared pieces become one file, and a page is left with a handful.
import { createHash } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { build, type OutputChunk } from 'rolldown';
import { ChunkGraph } from './chunk-graph';
import { firstScript } from './preload';

const FRAME = 'frame';
const FRAME_SOURCE = 'src/app/shell/layout/app-page.component.ts';
/** Plays the picture of a failure, so the service worker has to know it by name. */
const PLAYER = 'player';
const PLAYER_SOURCE = 'lottie-web/build/player/lottie_light.js';
/** A chunk below this size costs less than the request for it. */
const TINY_BYTES = 1000;
/** So does one below this size, if several others need it. */
const SMALL_BYTES = 3000;
const SEVERAL = 3;

function frameChunks(graph: ChunkGraph): Set<string> {
  const frame = new Set(graph.neededFor(graph.chunkOf(FRAME_SOURCE)));
  const uses = graph.lazyChunks.flatMap((chunk) => graph.neededFor(chunk));
  const isCheap = (chunk: string) =>
    graph.bytesOf(chunk) < (uses.filter((used) => used === chunk).length < SEVERAL ? TINY_BYTES : SMALL_BYTES);
  const bringsLittle = (chunk: string) => graph.neededFor(chunk).every((need) => frame.has(need) || isCheap(need));
  return new Set([...frame, ...uses.filter(bringsLittle)]);
}

async function bundle(folder: string, graph: ChunkGraph): Promise<OutputChunk[]> {
  const frame = frameChunks(graph);
  const player = graph.chunkOf(PLAYER_SOURCE);
  const { output } = await build({
    input: { main: join(folder, graph.main) },
    preserveEntrySignatures: 'allow-extension',
    write: false,
    output: {
      entryFileNames: 'main-[hash].js',
      chunkFileNames: ({ name }) => `${[FRAME, PLAYER].includes(name) ? name : 'chunk'}-[hash].js`,
      codeSplitting: {
        includeDependenciesRecursively: false,
        groups: [
          { name: FRAME, test: (id) => frame.has(basename(id)) },
          { name: PLAYER, test: (id) => basename(id) === player },
        ],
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
  const graph = new ChunkGraph(statistics);
  const scripts = await bundle(folder, graph);

  const fileOf = (chunk: string) => {
    const script = scripts.find(({ moduleIds }) => moduleIds.some((id) => basename(id) === chunk));
    if (!script) throw new Error(`${chunk} was lost in bundling.`);
    return script.fileName;
  };
  const main = fileOf(graph.main);
  /** The script that holds a source file, and whatever the browser would learn of only from that script. */
  const neededFor = (source: string) => {
    const needed = new Set([fileOf(graph.chunkOf(source))]);
    for (const file of needed)
      scripts.find(({ fileName }) => fileName === file)?.imports.forEach((name) => needed.add(name));
    return [...needed].filter((file) => file !== main);
  };
  const frame = neededFor(FRAME_SOURCE);
  const filesFor = (source: string) => neededFor(source).filter((file) => !frame.includes(file));
  const preload = await firstScript({ main, frame, filesFor });
  const preloadFile = `preload-${createHash('sha1').update(preload).digest('hex').slice(0, 8)}.js`;
  const hostPage = readFileSync(join(folder, 'index.html'), 'utf8')
    .replace(graph.main, main)
    .replace('</head>', `<script src="${preloadFile}" type="module" async></script></head>`);

  for (const chunk of graph.chunks) rmSync(join(folder, chunk));
  for (const { fileName, code } of scripts) writeFileSync(join(folder, fileName), code);
  writeFileSync(join(folder, preloadFile), preload);
  writeFileSync(join(folder, 'index.html'), hostPage);
  rmSync(statistics);
}

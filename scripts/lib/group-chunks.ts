// Decides which of the compiler's chunks are bundled into the same script.
import type { ChunkGraph } from './chunk-graph';

export const APP_SOURCE = 'src/app/shell/bootstrap.ts';
export const LAYOUT_SOURCE = 'src/app/shell/layout/app-page.component.ts';
/** Code that the first page doesn't need. */
export const DEFERRED_SOURCES = [
  'src/app/shell/start/deferred-effects.ts',
  'src/app/shell/menus/side-menu/side-menu.component.ts',
];
/** The page on which most visits start. */
const FIRST_PAGE_SOURCE = 'src/app/features/agenda/agenda.routes.ts';
/** The pages to which the event's own URL redirects: the home page, or if a login is required, the login page. */
const ENTRANCE_SOURCES = ['src/app/features/content/html/html.routes.ts', 'src/app/features/auth/auth.routes.ts'];
/**
 * Ionic's root component. As soon as the browser is idle, this component imports a few small chunks, such as to
 * highlight taps. They load before the first card appears, so they are bundled with the layout.
 */
const IONIC_APP_SOURCE = '@ionic/core/components/ion-app.js';
/** The player for animations, such as on the failure card. */
const PLAYER_SOURCE = 'lottie-web/build/player/lottie_light.js';
/** Chunks below this size are bundled, even if a page needs only some of them. Separate requests would cost more. */
const TINY_BYTES = 1000;
/** The same limit as `TINY_BYTES`, but for a chunk that at least `SEVERAL` pages need. */
const SMALL_BYTES = 3500;
const SEVERAL = 3;

/**
 * Returns sets of chunks. Each set becomes one script, which is named after the set's key. A chunk in several sets goes
 * into the first set's script. A chunk in no set becomes a script of its own.
 */
export function groupChunks(graph: ChunkGraph) {
  const main = graph.withDependencies(graph.main);
  const app = graph.withDependencies(graph.chunkOf(APP_SOURCE));
  const frameEntries = [graph.chunkOf(LAYOUT_SOURCE), ...graph.lazyImportsOf(IONIC_APP_SOURCE)];
  const frame = new Set(frameEntries.flatMap((chunk) => [...graph.withDependencies(chunk)]));
  const firstPage = graph.withDependencies(graph.chunkOf(FIRST_PAGE_SOURCE));
  const laterEntries = DEFERRED_SOURCES.map((source) => graph.chunkOf(source));
  const later = laterEntries.flatMap((chunk) => [...graph.withDependencies(chunk)]);

  const pages = graph.lazyChunks.filter((chunk) => !laterEntries.includes(chunk));
  const uses = pages.flatMap((chunk) => [...graph.withDependencies(chunk)]);
  const isCheap = (chunk: string) =>
    graph.bytesOf(chunk) < (uses.filter((used) => used === chunk).length < SEVERAL ? TINY_BYTES : SMALL_BYTES);
  const isLoadedAtStart = (chunk: string) => [main, app, frame].some((group) => group.has(chunk));
  const isCheapWithDependencies = (chunk: string) =>
    [...graph.withDependencies(chunk)].every((need) => isLoadedAtStart(need) || isCheap(need));
  const pieces = uses.filter((chunk) => !isLoadedAtStart(chunk) && isCheapWithDependencies(chunk));
  const shared = later.filter((chunk) => uses.includes(chunk));
  const entrances = new Set(ENTRANCE_SOURCES.flatMap((source) => [...graph.withDependencies(graph.chunkOf(source))]));

  return {
    /** The framework. */
    main,
    /** The app's own code that is needed for startup. */
    app,
    /** The layout around every page, and the small chunks that most visits need. */
    frame: new Set([...frame, ...pieces.filter((chunk) => firstPage.has(chunk))]),
    /**
     * The chunks of `pieces` and `shared` that `ENTRANCE_SOURCES` need, so that these pages don't have to load both
     * scripts in full.
     */
    entrance: new Set([...pieces, ...shared].filter((chunk) => entrances.has(chunk))),
    /** Small chunks. Downloading them together costs less than a request for each. */
    pieces: new Set(pieces),
    /**
     * The chunks that both the `later` script and pages need. No page may depend on the `later` script, because this
     * script may fail to load.
     */
    shared: new Set(shared),
    later: new Set(later),
    player: new Set([graph.chunkOf(PLAYER_SOURCE)]),
  };
}

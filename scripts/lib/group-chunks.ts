// Which of the compiler's chunks travel together.
import type { ChunkGraph } from './chunk-graph';

export const APP_SOURCE = 'src/app/shell/bootstrap.ts';
export const LAYOUT_SOURCE = 'src/app/shell/layout/app-page.component.ts';
/** What the first page can do without. */
export const DEFERRED_SOURCES = [
  'src/app/shell/start/deferred-effects.ts',
  'src/app/shell/menus/side-menu/side-menu.component.ts',
];
/** Most visits begin here. */
const FIRST_PAGE_SOURCE = 'src/app/features/agenda/agenda.routes.ts';
/** The event's own address leads to these: to the home page or, where a login is needed, to that first. */
const ENTRANCE_SOURCES = ['src/app/features/content/html/html.routes.ts', 'src/app/features/auth/auth.routes.ts'];
/**
 * Asks for a few small pieces, such as the one that shows taps, as soon as the browser is idle: before the first card.
 */
const IONIC_APP_SOURCE = '@ionic/core/components/ion-app.js';
/** Plays the picture of a failure. */
const PLAYER_SOURCE = 'lottie-web/build/player/lottie_light.js';
/** A chunk below this size costs less than the request for it. */
const TINY_BYTES = 1000;
/** So does one below this size, if several others need it. */
const SMALL_BYTES = 3500;
const SEVERAL = 3;

/**
 * The scripts that the service worker knows by name, and the chunks of each. A chunk that is in several goes to the
 * first. All others stay apart.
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
  const isThere = (chunk: string) => [main, app, frame].some((group) => group.has(chunk));
  const bringsLittle = (chunk: string) =>
    [...graph.withDependencies(chunk)].every((need) => isThere(need) || isCheap(need));
  const pieces = uses.filter((chunk) => !isThere(chunk) && bringsLittle(chunk));
  const shared = later.filter((chunk) => uses.includes(chunk));
  const entrances = new Set(ENTRANCE_SOURCES.flatMap((source) => [...graph.withDependencies(graph.chunkOf(source))]));

  return {
    /** The framework. */
    main,
    /** What else the app starts with. */
    app,
    /** What stands around every page, with the pieces that most visits need. */
    frame: new Set([...frame, ...pieces.filter((chunk) => firstPage.has(chunk))]),
    /** What the entrances need of the next two, most of which they can do without. */
    entrance: new Set([...pieces, ...shared].filter((chunk) => entrances.has(chunk))),
    /** Those that cost less than a request each. */
    pieces: new Set(pieces),
    /** What the later script shares with pages: none of them may depend on that script, which may be lost. */
    shared: new Set(shared),
    later: new Set(later),
    player: new Set([graph.chunkOf(PLAYER_SOURCE)]),
  };
}

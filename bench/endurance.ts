import type { CDPSession, Page } from '@playwright/test';
import { MAIN_PAGES } from './main-pages';
import { presetLogin, waitForElement, withPhone, withSandbox, type Suite } from './measure';

/** Runs in the page before the app: tracks the ids of pending timers. */
function trackTimers(): void {
  const timers = new Set<number>();
  const stop = window.clearTimeout.bind(window);
  const clear = (id: number) => {
    timers.delete(id);
    stop(id);
  };
  const tracked =
    (start: (run: () => void, delay?: number) => number, repeats: boolean) =>
    (run: (...values: unknown[]) => void, delay?: number, ...values: unknown[]) => {
      const id = start(() => {
        if (!repeats) timers.delete(id);
        run(...values);
      }, delay);
      timers.add(id);
      return id;
    };
  const browser: Window = window;
  Object.assign(window, {
    timers,
    setTimeout: tracked(browser.setTimeout.bind(window), false),
    setInterval: tracked(browser.setInterval.bind(window), true),
    clearTimeout: clear,
    clearInterval: clear,
  });
}

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } };
  nodes: number[];
}

/**
 * Returns the reachable bytes in the JavaScript heap. Excludes compiled code, because the engine optimises more code
 * with each round.
 */
async function heapOf(devTools: CDPSession): Promise<number> {
  const chunks: string[] = [];
  const collect = ({ chunk }: { chunk: string }) => chunks.push(chunk);
  devTools.on('HeapProfiler.addHeapSnapshotChunk', collect);
  await devTools.send('HeapProfiler.takeHeapSnapshot');
  devTools.off('HeapProfiler.addHeapSnapshotChunk', collect);

  const { snapshot, nodes } = JSON.parse(chunks.join('')) as HeapSnapshot;
  const {
    node_fields: fields,
    node_types: [types],
  } = snapshot.meta;
  const excludedTypes = [types.indexOf('code'), types.indexOf('native')];
  const sizeField = fields.indexOf('self_size');
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!excludedTypes.includes(nodes[node] ?? NaN)) bytes += nodes[node + sizeField] ?? 0;
  }
  return bytes;
}

async function visitPages(page: Page, rounds: number): Promise<void> {
  for (let round = 0; round < rounds; round++) {
    for (const { path, content } of MAIN_PAGES) {
      // Navigates as the Back and Forward buttons do, without a reload of the app.
      await page.evaluate((address) => {
        history.replaceState(null, '', address);
        dispatchEvent(new PopStateEvent('popstate'));
      }, `/demo/${path}`);
      await waitForElement(page, content);
    }
  }
}

/**
 * Compares the resources in use after 30 rounds through the main pages with those after 3. Runs once, because the
 * values hardly vary.
 */
export const endurance: Suite = (browser) =>
  withSandbox((sandbox) =>
    withPhone(browser, { onHallWifi: false, slowdown: 1 }, async (page) => {
      const devTools = await page.context().newCDPSession(page);
      let sockets = 0;
      page.on('websocket', (socket) => {
        sockets++;
        socket.on('close', () => sockets--);
      });
      const resourcesAfter = async (rounds: number) => {
        await visitPages(page, rounds);
        // Waits for timers that end by themselves. The longest is that of a screen reader's announcement.
        await page.waitForTimeout(6500);
        await devTools.send('HeapProfiler.collectGarbage');
        // Collects garbage twice, because the first collection leaves a varying number of the last page's nodes.
        await page.waitForTimeout(300);
        await devTools.send('HeapProfiler.collectGarbage');
        const { nodes, jsEventListeners } = await devTools.send('Memory.getDOMCounters');
        return {
          heap: await heapOf(devTools),
          sockets,
          nodes,
          listeners: jsEventListeners,
          timers: await page.evaluate<number>('timers.size'),
        };
      };

      await presetLogin(page, sandbox, 'demo');
      await page.addInitScript(trackTimers);
      await page.goto(`${sandbox.origin}/demo/user/notes`, { waitUntil: 'networkidle' });
      const early = await resourcesAfter(3);
      const late = await resourcesAfter(27);

      const growth = Number((100 * (late.heap / early.heap - 1)).toFixed(1));
      return [
        { name: 'After 30 rounds: more heap, code aside', value: growth, unit: '%', limit: 10 },
        ...(['nodes', 'sockets', 'listeners', 'timers'] as const).map((kind) => ({
          name: `After 30 rounds: ${kind}`,
          value: late[kind],
          unit: '',
          limit: early[kind],
        })),
      ];
    }),
  );

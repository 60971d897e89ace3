import type { Browser, Locator, Page } from '@playwright/test';
import { startSandbox, type Sandbox } from '@sandbox/server';

export interface Figure {
  name: string;
  /** The median of the runs. */
  value: number;
  unit: string;
  /** What the value should not exceed. */
  reach: number;
}

export type Suite = (browser: Browser) => Promise<Figure[]>;

const RUNS = 5;
const CPU_SLOWDOWN = 4;
const HALL_WIFI = { offline: false, latency: 150, downloadThroughput: 1_600_000 / 8, uploadThroughput: 750_000 / 8 };

/** Takes a set of readings several times, and gives the median of each. */
export async function medians(read: () => Promise<Record<string, number>>): Promise<Record<string, number>> {
  const runs: Record<string, number>[] = [];
  while (runs.length < RUNS) runs.push(await read());
  const median = (name: string) => runs.map((run) => run[name] ?? NaN).sort((a, b) => a - b)[Math.floor(RUNS / 2)];
  return Object.fromEntries(Object.keys(runs[0] ?? {}).map((name) => [name, median(name) ?? NaN]));
}

export async function withSandbox<Result>(use: (sandbox: Sandbox) => Promise<Result>): Promise<Result> {
  const sandbox = await startSandbox({
    port: 0,
    app: { folder: 'dist/preview/browser', brotliQuality: 11 },
    quiet: true,
  });
  return use(sandbox).finally(() => sandbox.stop());
}

/** A slow phone that has never seen the app. */
export async function withPhone<Result>(
  browser: Browser,
  { onHallWifi }: { onHallWifi: boolean },
  use: (page: Page) => Promise<Result>,
): Promise<Result> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, serviceWorkers: 'block' });
  // The TypeScript runner wraps named functions in this call, also those that are sent to the page.
  await context.addInitScript('globalThis.__name = (value) => value');
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  if (onHallWifi) {
    await devTools.send('Network.enable');
    await devTools.send('Network.emulateNetworkConditions', HALL_WIFI);
  }
  return use(page).finally(() => context.close());
}

/** Milliseconds from a tap until the frame has been painted in which an element matching `result` is new or reads anew. */
export async function timeTap(target: Locator, result: string): Promise<number> {
  // Whatever the step before set off is not this tap's work.
  await target.page().waitForTimeout(700);
  const watch = await target.page().evaluateHandle((selector) => {
    const painted = new Promise<number>((resolve) => {
      const onTap = ({ timeStamp }: Event) => {
        const before = new Map([...document.querySelectorAll(selector)].map((found) => [found, found.textContent]));
        const afterPaint = new MessageChannel();
        afterPaint.port1.onmessage = () => resolve(performance.now() - timeStamp);
        const look = () => {
          const drawn = [...document.querySelectorAll(selector)].some(
            (found) => before.get(found) !== found.textContent,
          );
          if (drawn) afterPaint.port2.postMessage(null);
          else requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      };
      addEventListener('click', onTap, { capture: true, once: true });
    });
    return { painted };
  }, result);
  await target.click();
  return Math.round(await watch.evaluate(({ painted }) => painted));
}

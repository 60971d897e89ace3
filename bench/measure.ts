import type { Browser, Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { startSandbox, type Sandbox } from '@sandbox/server';
import { returningVisitorStorage } from '../e2e/support/returning-visitor';
import { provideWhenPainted } from './when-painted';

export interface Measurement {
  name: string;
  /** The median of the runs. */
  value: number;
  unit: string;
  /** The highest acceptable value. */
  limit: number;
}

export type Suite = (browser: Browser) => Promise<Measurement[]>;

const RUNS = Number(process.argv.find((option) => option.startsWith('--runs='))?.split('=')[1] ?? 5);
const CPU_SLOWDOWN = 4;
export const HALL_WIFI = {
  offline: false,
  latency: 150,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
};

/** Repeats a set of measurements, and returns the median of each. */
export async function medians(read: () => Promise<Record<string, number>>): Promise<Record<string, number>> {
  const runs: Record<string, number>[] = [];
  while (runs.length < RUNS) runs.push(await read());
  const median = (name: string) => runs.map((run) => run[name] ?? NaN).sort((a, b) => a - b)[Math.floor(RUNS / 2)];
  return Object.fromEntries(Object.keys(runs[0] ?? {}).map((name) => [name, median(name) ?? NaN]));
}

export async function withSandbox<Result>(
  use: (sandbox: Sandbox) => Promise<Result>,
  folder = 'dist/preview/browser',
): Promise<Result> {
  const sandbox = await startSandbox({
    port: 0,
    app: { folder, brotliQuality: 11 },
    quiet: true,
  });
  return use(sandbox).finally(() => sandbox.stop());
}

export interface PhoneOptions {
  onHallWifi: boolean;
  /**
   * How many times slower the simulated processor is than the real one. Set to 1 if the benchmark measures no times.
   */
  slowdown?: number;
  serviceWorkers?: 'allow' | 'block';
}

/** Simulates a slow phone on its first visit. */
export async function withPhone<Result>(
  browser: Browser,
  { onHallWifi, slowdown = CPU_SLOWDOWN, serviceWorkers = 'block' }: PhoneOptions,
  use: (page: Page) => Promise<Result>,
): Promise<Result> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, serviceWorkers });
  // The TypeScript runner wraps named functions in calls of `__name`, which the page must therefore define.
  await context.addInitScript('globalThis.__name = (value) => value');
  await context.addInitScript(provideWhenPainted);
  context.setDefaultTimeout(120_000);
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  if (onHallWifi) {
    await devTools.send('Network.enable');
    await devTools.send('Network.emulateNetworkConditions', HALL_WIFI);
  }
  return use(page).finally(() => context.close());
}

/** Makes the page open with a logged-in attendee who has dismissed the banners. Call this before `page.goto`. */
export async function presetLogin(page: Page, sandbox: Sandbox, appName: string, { id } = CAST.maya): Promise<void> {
  const event = sandbox.event(appName);
  const login = JSON.stringify(sandbox.logins.start(event, personById(event, id)));
  const records = { ...returningVisitorStorage(appName), [`${appName}-auth-info`]: login };
  await page.addInitScript((records) => Object.assign(localStorage, records), records);
}

/** Waits for an element. Unlike Playwright's own methods, leaves no handle, listener or script in the page. */
export async function waitForElement(page: Page, selector: string): Promise<void> {
  await page.evaluate(
    (selector) =>
      new Promise<void>((resolve, reject) => {
        const deadline = performance.now() + 60_000;
        const look = () => {
          if (document.querySelector(selector)) resolve();
          else if (performance.now() > deadline) reject(new Error(`${selector} was never drawn.`));
          else setTimeout(look, 30);
        };
        look();
      }),
    selector,
  );
}

/**
 * Returns the milliseconds from a tap on `target` until an element that matches `result` is painted. Ignores elements
 * that existed before the tap, unless their text has changed.
 */
export async function measureTap(target: Locator, result: string): Promise<number> {
  // Lets the work of the previous step finish, so that this work doesn't delay the tap.
  await target.page().waitForTimeout(700);
  const watch = await target.page().evaluateHandle((selector) => {
    const painted = new Promise<number>((resolve) => {
      const onTap = ({ timeStamp }: Event) => {
        const before = new Map(
          [...document.querySelectorAll(selector)].map((element) => [element, element.textContent]),
        );
        const isDrawn = () =>
          [...document.querySelectorAll(selector)].some((element) => before.get(element) !== element.textContent);
        resolve(whenPainted(isDrawn).then((time) => time - timeStamp));
      };
      addEventListener('click', onTap, { capture: true, once: true });
    });
    return { painted };
  }, result);
  await target.click();
  return Math.round(await watch.evaluate(({ painted }) => painted));
}

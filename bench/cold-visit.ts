import type { Browser, Page } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';
import { FIRST_DOWNLOAD_BUDGET_KB, firstDownloadKb, AGENDA_SCRIPT_BUDGET_KB } from '../scripts/lib/download-size';
import {
  HALL_WIFI,
  medians,
  waitForElement,
  withPhone,
  withSandbox,
  type Measurement,
  type PhoneOptions,
  type Suite,
} from './measure';

/**
 * The measured content: the agenda's first session card, the home page's first heading, and the empty app's only card.
 */
const CONTENT = 'pv-agenda-card, pv-html h2, ion-card';
const PATHS = { agenda: '/demo/modules/2/agenda/list', event: '/demo' };
/** The slowdown that simulates an older phone, on which running the scripts takes longer than downloading them. */
const OLD_PHONE_SLOWDOWN = 8;

/** Runs in the page before the app: stores the time at which the content has been painted. */
function recordPaintTime(content: string): void {
  void whenPainted(() => !!document.querySelector(content)).then(
    (time) => (document.body.dataset['painted'] = String(time)),
  );
}

/** Returns the time until the content is painted, and the total size of the scripts requested by then. */
async function open(page: Page, address: string) {
  await page.goto(address, { waitUntil: 'commit' });
  await waitForElement(page, 'body[data-painted]');
  // Waits for files that are still loading, because the browser lists a file only once it has loaded.
  await page.waitForTimeout(1500);
  return page.evaluate(() => {
    const time = Number(document.body.dataset['painted']);
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = files.filter(({ name, startTime }) => name.endsWith('.js') && startTime < time);
    return { time, script: scripts.reduce((sum, file) => sum + file.encodedBodySize, 0) };
  });
}

/**
 * Measures a first and a second visit to the agenda and to the event's own URL, and a first visit to an empty app for
 * comparison.
 */
export const coldVisit: Suite = (browser) =>
  withSandbox((app) => withSandbox((emptyApp) => measure(browser, app, emptyApp), 'dist/empty-app/browser'));

async function measure(browser: Browser, { origin, traffic }: Sandbox, emptyApp: Sandbox): Promise<Measurement[]> {
  const visit = (options: PhoneOptions, use: (page: Page) => Promise<Record<string, number>>) =>
    withPhone(browser, options, async (page) => {
      await page.addInitScript(recordPaintTime, CONTENT);
      return use(page);
    });
  const visitEmptyApp = (options: PhoneOptions) =>
    visit(options, async (page) => ({ emptyApp: (await open(page, emptyApp.origin)).time }));

  // Warms up the sandbox. Unlike a deployment, it compresses each file on the first request.
  for (const address of Object.values(PATHS))
    await visit({ onHallWifi: false, slowdown: 1 }, (page) => open(page, origin + address));
  await visitEmptyApp({ onHallWifi: false, slowdown: 1 });

  const visitTwice = (name: keyof typeof PATHS, slowdown?: number) =>
    visit({ onHallWifi: true, slowdown, serviceWorkers: 'allow' }, async (page) => {
      const address = origin + PATHS[name];
      const first = await open(page, address);
      await page.waitForFunction(() => navigator.serviceWorker.controller);
      while (!(await page.evaluate(() => caches.match('/index.html').then(Boolean)))) await page.waitForTimeout(100);
      await page.goto('about:blank');

      // The page's throttling doesn't apply to its service worker, so the sandbox adds the latency.
      const removeDelay = traffic.delay('', HALL_WIFI.latency);
      const next = await open(page, address).finally(removeDelay);
      return { [name]: first.time, [`${name} again`]: next.time, [`${name} script`]: first.script / 1000 };
    });
  const visits = (names: (keyof typeof PATHS)[], slowdown?: number) =>
    medians(async () => {
      const readings = await visitEmptyApp({ onHallWifi: true, slowdown });
      for (const name of names) Object.assign(readings, await visitTwice(name, slowdown));
      return readings;
    });
  const usual = await visits(['agenda', 'event']);
  const old = await visits(['agenda'], OLD_PHONE_SLOWDOWN);
  const inEmptyApps = (readings: Record<string, number>, name: string) =>
    Number(((readings[name] ?? NaN) / (readings['emptyApp'] ?? NaN)).toFixed(2));
  const reading = (name: string) => Math.round(usual[name] ?? NaN);
  const firstDownload = Math.round(firstDownloadKb('dist/preview/browser/index.html'));
  return [
    { name: 'First download', value: firstDownload, unit: 'KB', limit: FIRST_DOWNLOAD_BUDGET_KB },
    {
      name: 'Script before the agenda is drawn',
      value: reading('agenda script'),
      unit: 'KB',
      limit: AGENDA_SCRIPT_BUDGET_KB,
    },
    { name: 'Cold visit to an empty app', value: reading('emptyApp'), unit: 'ms', limit: 1500 },
    { name: 'Cold visit to the first session card', value: reading('agenda'), unit: 'ms', limit: 3000 },
    { name: 'The same, in empty apps', value: inEmptyApps(usual, 'agenda'), unit: '×', limit: 2 },
    { name: 'First card on an older phone, in empty apps', value: inEmptyApps(old, 'agenda'), unit: '×', limit: 2.6 },
    { name: 'Returning to the first session card', value: reading('agenda again'), unit: 'ms', limit: 1300 },
    { name: 'Returning, in empty apps', value: inEmptyApps(usual, 'agenda again'), unit: '×', limit: 0.9 },
    {
      name: 'Returning on an older phone, in empty apps',
      value: inEmptyApps(old, 'agenda again'),
      unit: '×',
      limit: 1.3,
    },
    {
      name: 'Cold visit to the event’s own address, in empty apps',
      value: inEmptyApps(usual, 'event'),
      unit: '×',
      limit: 2.2,
    },
    { name: 'Returning to it, in empty apps', value: inEmptyApps(usual, 'event again'), unit: '×', limit: 1.1 },
  ];
}

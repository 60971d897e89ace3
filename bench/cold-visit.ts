import type { Page } from '@playwright/test';
import { FIRST_DOWNLOAD_BUDGET_KB, firstDownloadKb, AGENDA_SCRIPT_BUDGET_KB } from '../scripts/lib/download-size';
import { HALL_WIFI, medians, untilDrawn, withPhone, withSandbox, type Suite } from './measure';

/** Runs in the page before the app: marks the moment at which the first session card has been painted. */
function markFirstCard(): void {
  void whenPainted(() => !!document.querySelector('pv-agenda-card')).then(
    (time) => (document.body.dataset['painted'] = String(time)),
  );
}

async function openAgenda(page: Page, origin: string) {
  await page.goto(`${origin}/demo/modules/2/agenda/list`, { waitUntil: 'commit' });
  await untilDrawn(page, 'body[data-painted]');
  // A file is listed only once it has arrived.
  await page.waitForTimeout(1500);
  return page.evaluate(() => {
    const time = Number(document.body.dataset['painted']);
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = files.filter(({ name, startTime }) => name.endsWith('.js') && startTime < time);
    return { time, script: scripts.reduce((sum, file) => sum + file.encodedBodySize, 0) };
  });
}

/** A first visit to the agenda's address, and the next one. */
export const coldVisit: Suite = (browser) =>
  withSandbox(async ({ origin, traffic }) => {
    // The sandbox compresses each file when it is first asked for, which no deployment does.
    await withPhone(browser, { onHallWifi: false, slowed: false }, async (page) => {
      await page.addInitScript(markFirstCard);
      await openAgenda(page, origin);
    });

    const readings = await medians(() =>
      withPhone(browser, { onHallWifi: true, serviceWorkers: 'allow' }, async (page) => {
        await page.addInitScript(markFirstCard);
        const first = await openAgenda(page, origin);
        await page.waitForFunction(() => navigator.serviceWorker.controller);
        while (!(await page.evaluate(() => caches.match('/index.html').then(Boolean)))) await page.waitForTimeout(100);
        await page.goto('about:blank');

        // What the service worker fetches escapes the page's throttling, so the sandbox supplies the latency.
        const lift = traffic.delay('', HALL_WIFI.latency);
        const next = await openAgenda(page, origin).finally(lift);
        return { cold: first.time, script: first.script / 1000, returning: next.time };
      }),
    );
    const reading = (name: string) => Math.round(readings[name] ?? NaN);
    const firstDownload = Math.round(firstDownloadKb('dist/preview/browser/index.html'));
    return [
      { name: 'First download', value: firstDownload, unit: 'KB', limit: FIRST_DOWNLOAD_BUDGET_KB },
      {
        name: 'Script before the agenda is drawn',
        value: reading('script'),
        unit: 'KB',
        limit: AGENDA_SCRIPT_BUDGET_KB,
      },
      { name: 'Cold visit to the first session card', value: reading('cold'), unit: 'ms', limit: 3500 },
      { name: 'The same, returning', value: reading('returning'), unit: 'ms', limit: 1500 },
    ];
  });

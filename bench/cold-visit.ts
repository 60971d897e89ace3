import { medians, withPhone, withSandbox, type Suite } from './measure';

/** A first visit to the agenda's address. */
export const coldVisit: Suite = (browser) =>
  withSandbox(async ({ origin }) => {
    const { firstCard = NaN, script = NaN } = await medians(() =>
      withPhone(browser, { onHallWifi: true }, async (page) => {
        await page.goto(`${origin}/demo/modules/2/agenda/list`, { waitUntil: 'commit' });
        const drawn = await page.waitForFunction(() => {
          if (!document.querySelector('pv-agenda-card')) return undefined;
          const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
          const scripts = files.filter(({ name }) => name.endsWith('.js'));
          return { firstCard: performance.now(), script: scripts.reduce((sum, file) => sum + file.encodedBodySize, 0) };
        });
        return { firstCard: NaN, script: NaN, ...(await drawn.jsonValue()) };
      }),
    );
    return [
      { name: 'Cold visit to the first session card', value: Math.round(firstCard), unit: 'ms', reach: 3500 },
      { name: 'Script fetched by then', value: Math.round(script / 1000), unit: 'KB', reach: 380 },
    ];
  });

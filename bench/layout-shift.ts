import { setTimeout } from 'node:timers/promises';
import type { Browser } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';
import { MAIN_PAGES } from './main-pages';
import { presetLogin, medians, waitForElement, withPhone, withSandbox, type Suite } from './measure';

const PARALLEL_PAGES = 4;
/**
 * Approximate delays on slow wifi, by type of file. They replace the browser's own throttling, which stalls if several
 * pages load in parallel.
 */
const DELAYS_MS: Record<string, number> = { fetch: 150, script: 150, image: 400, font: 1500 };

/**
 * Runs in the page: returns the sum of all layout shifts since it was opened. This is never less than the page's CLS
 * score.
 */
function sumOfShifts(): number {
  const observer = new PerformanceObserver(() => undefined);
  observer.observe({ type: 'layout-shift', buffered: true });
  return (observer.takeRecords() as (PerformanceEntry & { value: number })[]).reduce(
    (sum, { value }) => sum + value,
    0,
  );
}

function shiftOf(browser: Browser, sandbox: Sandbox, { path, content }: (typeof MAIN_PAGES)[number], as: string) {
  return withPhone(browser, { onHallWifi: false, slowdown: 1 }, async (page) => {
    await page.route('**', (route) =>
      setTimeout(DELAYS_MS[route.request().resourceType()] ?? 0).then(() => route.continue()),
    );
    if (as === 'attendee') await presetLogin(page, sandbox, 'demo');
    await page.goto(`${sandbox.origin}/demo/${path}`);
    await waitForElement(page, content);
    await page.waitForLoadState('networkidle');
    return page.evaluate(sumOfShifts);
  });
}

/**
 * Measures a first visit to each main page as an attendee, and to two of them as a new visitor, who also sees the
 * banners.
 */
export const layoutShift: Suite = (browser) =>
  withSandbox(async (sandbox) => {
    const visits = [
      ...MAIN_PAGES.map((page) => ({ page, as: 'attendee' })),
      ...MAIN_PAGES.slice(0, 2).map((page) => ({ page, as: 'newcomer' })),
    ];
    const shifts = await medians(async () => {
      const readings: Record<string, number> = {};
      const waiting = visits.values();
      const measureNext = async () => {
        for (const { page, as } of waiting)
          readings[`Layout shift: ${page.name}, ${as}`] = await shiftOf(browser, sandbox, page, as);
      };
      await Promise.all(Array.from({ length: PARALLEL_PAGES }, measureNext));
      return readings;
    });
    return Object.entries(shifts)
      .sort()
      .map(([name, shift]) => ({ name, value: Number(shift.toFixed(3)), unit: '', limit: 0.05 }));
  });

import { setTimeout } from 'node:timers/promises';
import type { Browser } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';
import { MAIN_PAGES } from './main-pages';
import { presetLogin, medians, waitForElement, withPhone, withSandbox, type Suite } from './measure';

const SIDE_BY_SIDE = 4;
/** About what hall wifi makes of each kind of file. The browser's own throttling stalls with pages side by side. */
const DELAYS_MS: Record<string, number> = { fetch: 150, script: 150, image: 400, font: 1500 };

/** Runs in the page: adds up every shift since it was opened, which is never less than the browser's own score. */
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

/** A cold visit to each main page, and a newcomer's to two of them, who also meets the banners. */
export const layoutShift: Suite = (browser) =>
  withSandbox(async (sandbox) => {
    const visits = [
      ...MAIN_PAGES.map((page) => ({ page, as: 'attendee' })),
      ...MAIN_PAGES.slice(0, 2).map((page) => ({ page, as: 'newcomer' })),
    ];
    const shifts = await medians(async () => {
      const readings: Record<string, number> = {};
      const waiting = visits.values();
      const takeTurns = async () => {
        for (const { page, as } of waiting)
          readings[`Layout shift: ${page.name}, ${as}`] = await shiftOf(browser, sandbox, page, as);
      };
      await Promise.all(Array.from({ length: SIDE_BY_SIDE }, takeTurns));
      return readings;
    });
    return Object.entries(shifts)
      .sort()
      .map(([name, shift]) => ({ name, value: Number(shift.toFixed(3)), unit: '', limit: 0.05 }));
  });

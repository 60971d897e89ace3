import { expect, type BrowserContext, type Page } from '@playwright/test';

const briefExpect = expect.configure({ timeout: 300 });

/** Runs in the page before the controlled clock is installed. Stops that clock from controlling animation frames. */
function keepAnimationFrames(): void {
  const request = requestAnimationFrame.bind(window);
  const originals = {
    requestAnimationFrame: (callback: FrameRequestCallback) => request(() => callback(performance.now())),
    cancelAnimationFrame: cancelAnimationFrame.bind(window),
  };
  for (const [name, value] of Object.entries(originals))
    Object.defineProperty(window, name, { get: () => value, set: () => undefined });
}

/**
 * Runs in the page before the controlled clock is installed. Keeps the performance entry that tells the app whether
 * the page was reloaded, because the clock's own `performance` object has no entries.
 */
function keepNavigationEntry(): void {
  let current = performance;
  const entriesOf = performance.getEntriesByType.bind(performance);
  Object.defineProperty(window, 'performance', {
    get: () => current,
    set(controlled: Performance) {
      const getEntriesByType = (type: string) => (type === 'navigation' ? entriesOf(type) : []);
      current = Object.assign(controlled, { getEntriesByType });
    },
  });
}

/**
 * Runs in the page: makes the user activation after a tap permanent. By the browser's real clock, it would end after
 * five seconds, which may be too early on a busy machine.
 */
function keepUserActivation(): void {
  Object.defineProperty(UserActivation.prototype, 'isActive', {
    get(this: UserActivation) {
      return this.hasBeenActive;
    },
  });
}

/**
 * Controls the page's date and timers, but not its animation frames. If it controlled them, a busy browser could handle
 * two clicks without a frame in between.
 */
export async function controlClock(context: BrowserContext, time: number): Promise<void> {
  await context.addInitScript(keepAnimationFrames);
  await context.addInitScript(keepNavigationEntry);
  await context.addInitScript(keepUserActivation);
  await context.clock.install({ time });
}

/** Runs in the page: sets whether the page counts as hidden, as after a switch to another app. */
function setHidden(isHidden: boolean): void {
  Object.defineProperty(document, 'hidden', { configurable: true, value: isHidden });
  document.dispatchEvent(new Event('visibilitychange'));
}

/** Simulates a sleep of the device: hides the page, sets its clock without running timers, and shows the page again. */
export async function suspendUntil(page: Page, time: string): Promise<void> {
  await page.evaluate(setHidden, true);
  await page.clock.setSystemTime(time);
  await page.evaluate(setHidden, false);
  await page.clock.fastForward(2500);
}

/** Hides the page for five seconds, as when the user switches apps. Calls `meanwhile` while the page is hidden. */
export async function hideTabBriefly(page: Page, meanwhile?: () => Promise<unknown>): Promise<void> {
  await page.evaluate(setHidden, true);
  await meanwhile?.();
  await page.clock.fastForward(5000);
  await page.evaluate(setHidden, false);
}

/**
 * Moves the page's clock on until an expectation holds. Use it after a realtime message, because clients wait for a
 * random time before they send the requests that it causes.
 */
export async function fastForwardUntil(
  page: Page,
  check: (expectNow: typeof briefExpect) => Promise<unknown>,
): Promise<void> {
  await expect(async () => {
    await page.clock.fastForward(1000);
    await check(briefExpect);
  }).toPass();
}

/**
 * Waits until new overlays accept taps. Overlays ignore taps until a CSS animation has ended. This takes real time,
 * which the page's controlled clock can't shorten.
 */
export async function waitUntilTappable(page: Page): Promise<void> {
  const isSettling = () =>
    document
      .getAnimations()
      .some((animation) => animation instanceof CSSAnimation && animation.animationName === 'pv-settle');
  await expect.poll(() => page.evaluate(isSettling)).toBe(false);
}

/** Makes overlays that open after this call ignore all taps, until the returned function is called. */
export async function keepNewOverlaysUntappable(page: Page): Promise<() => Promise<void>> {
  const overlays =
    'pv-notification, footer > *, ion-backdrop, .now-next-popover, .now-next-popover pv-now-next-dialog > *';
  const style = await page.addStyleTag({ content: `${overlays} { animation-delay: 999s !important }` });
  return async () => {
    await style.evaluate((element) => (element as Element).remove());
    await waitUntilTappable(page);
  };
}

import { expect, type BrowserContext, type Page } from '@playwright/test';

const briefly = expect.configure({ timeout: 300 });

/** Runs in the page, before the controlled clock is there, and keeps it from replacing these two functions. */
function keepRealFrames(): void {
  const request = requestAnimationFrame.bind(window);
  const kept = {
    requestAnimationFrame: (callback: FrameRequestCallback) => request(() => callback(performance.now())),
    cancelAnimationFrame: cancelAnimationFrame.bind(window),
  };
  for (const [name, value] of Object.entries(kept))
    Object.defineProperty(window, name, { get: () => value, set: () => undefined });
}

/** Runs in the page, before the controlled clock is there, which would hide whether this is a reload. */
function keepKindOfVisit(): void {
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
 * Runs in the page: has a tap count as recent from then on. By the browser's real clock it does so for five seconds
 * only, which may be too few on a busy machine.
 */
function keepTapsFresh(): void {
  Object.defineProperty(UserActivation.prototype, 'isActive', {
    get(this: UserActivation) {
      return this.hasBeenActive;
    },
  });
}

/**
 * Puts the date and the timers under the journey's control, but not the animation frames. As timers they would wait
 * behind the input of a busy browser, and the app could get two clicks without drawing in between.
 */
export async function controlClock(context: BrowserContext, time: number): Promise<void> {
  await context.addInitScript(keepRealFrames);
  await context.addInitScript(keepKindOfVisit);
  await context.addInitScript(keepTapsFresh);
  await context.clock.install({ time });
}

/** Runs in the page. */
function setHidden(isHidden: boolean): void {
  Object.defineProperty(document, 'hidden', { configurable: true, value: isHidden });
  document.dispatchEvent(new Event('visibilitychange'));
}

/** As whoever puts the phone away, and takes it up again at that time. */
export async function suspendUntil(page: Page, time: string): Promise<void> {
  await page.evaluate(setHidden, true);
  await page.clock.setSystemTime(time);
  await page.evaluate(setHidden, false);
  await page.clock.fastForward(2500);
}

/** As whoever looks at another app for five seconds, while something may happen in this one. */
export async function hideTabBriefly(page: Page, meanwhile?: () => Promise<unknown>): Promise<void> {
  await page.evaluate(setHidden, true);
  await meanwhile?.();
  await page.clock.fastForward(5000);
  await page.evaluate(setHidden, false);
}

/**
 * Skips ahead until an expectation holds. For what a phone asks for at a moment of its own: nobody knows when the
 * message arrives, and how long the phone then waits.
 */
export async function fastForwardUntil(
  page: Page,
  check: (expectNow: typeof briefly) => Promise<unknown>,
): Promise<void> {
  await expect(async () => {
    await page.clock.fastForward(1000);
    await check(briefly);
  }).toPass();
}

/** What has just come takes no tap yet, by the browser's own clock. */
export async function waitUntilTappable(page: Page): Promise<void> {
  const isSettling = () =>
    document.getAnimations().some((one) => one instanceof CSSAnimation && one.animationName === 'pv-settle');
  await expect.poll(() => page.evaluate(isSettling)).toBe(false);
}

/** From then on, whatever comes stays as if it had just come. The returned function ends this. */
export async function keepNewOverlaysUntappable(page: Page): Promise<() => Promise<void>> {
  const all = 'pv-notification, footer > *, ion-backdrop, .now-next-popover, .now-next-popover pv-now-next-dialog > *';
  const style = await page.addStyleTag({ content: `${all} { animation-delay: 999s !important }` });
  return async () => {
    await style.evaluate((element) => (element as Element).remove());
    await waitUntilTappable(page);
  };
}

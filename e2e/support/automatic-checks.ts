import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, type BrowserContext, type Page } from '@playwright/test';
import type { Result, RunOptions } from 'axe-core';

// The browser's own messages about failed requests and dropped sockets, which tests cause on purpose.
const NETWORK_NOISE = /^Failed to load resource|^WebSocket connection to/;

/** Runs in the page: logs an error for each translation key that is shown untranslated, however briefly. */
function reportUntranslatedKeys(): void {
  // An iframe that fails to load shows the browser's error page, whose error code looks like a key.
  if (location.protocol === 'chrome-error:') return;
  const key = /\b[A-Z][A-Z0-9]+(?:_[A-Z0-9]+)+\b/;
  const labels = ['aria-label', 'placeholder', 'title', 'alt'];
  const inspect = (node: Node) => {
    if (node instanceof HTMLStyleElement || node instanceof HTMLScriptElement) return;
    const texts = node instanceof Element ? labels.map((name) => node.getAttribute(name)) : [];
    if (node instanceof Text && !node.parentElement?.matches('style, script')) texts.push(node.data);
    const raw = key.exec(texts.join(' '));
    if (raw) console.error(`Raw translation key: ${raw[0]}`);
    node.childNodes.forEach(inspect);
  };
  new MutationObserver((changes) => {
    for (const change of changes)
      (change.type === 'childList' ? [...change.addedNodes] : [change.target]).forEach(inspect);
  }).observe(document, { subtree: true, childList: true, characterData: true, attributeFilter: labels });
}

/** Fills `problems`, which make the test fail: errors, untranslated keys, and requests to other machines. */
export async function watchForProblems(context: BrowserContext, problems: string[]): Promise<void> {
  context.on('weberror', (error) => problems.push(`Uncaught: ${error.error().stack || error.error().message}`));
  context.on('console', (message) => {
    if (message.type() === 'error' && !NETWORK_NOISE.test(message.text())) problems.push(message.text());
  });
  context.on('requestfailed', (request) => {
    // The Playwright configuration blocks requests to other machines. Chromium can't resolve their host names, and
    // other browsers use an unreachable proxy.
    if (/ERR_NAME_NOT_RESOLVED|proxy/i.test(request.failure()?.errorText ?? ''))
      problems.push(`Request to another machine: ${request.url()}`);
  });
  await context.addInitScript(reportUntranslatedKeys);
}

/** Waits until all animations have ended, except long animations such as spinners and countdowns. */
export async function waitForAnimations(page: Page): Promise<void> {
  await page.waitForFunction(() =>
    [
      document,
      ...[...document.querySelectorAll('ion-modal, ion-popover, ion-menu')].map(({ shadowRoot }) => shadowRoot),
    ]
      .flatMap((root) => root?.getAnimations() ?? [])
      .every(
        ({ playState, effect }) => playState !== 'running' || Number(effect?.getComputedTiming().endTime) > 10_000,
      ),
  );
}

/** Runs in the page: loads the icon fonts. Without these fonts, icons are rendered as words, and checked as text. */
async function loadIconFonts(): Promise<void> {
  const fonts = [...document.fonts].filter(({ family }) => /^"?Material Icons/.test(family));
  await Promise.allSettled(fonts.map((font) => font.load()));
}

/**
 * Runs in the page: returns the names of icons that are rendered as words, because the app's own icon fonts lack them.
 */
const findMissingIcons = () =>
  [...document.querySelectorAll('.material-icons, .material-icons-outlined')]
    .filter((icon) => !icon.matches('.pv-from-all-icons') && icon.scrollWidth > icon.clientWidth)
    .map((icon) => icon.textContent);

/**
 * Runs in the page: watches all elements for changes. Call the returned function to stop watching, and to find out
 * whether any element has changed.
 */
function watchForChanges(): () => Promise<boolean> {
  let changed = false;
  const observer = new MutationObserver(() => (changed = true));
  observer.observe(document.body, { subtree: true, childList: true, attributes: true });
  return async () => {
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    observer.disconnect();
    return changed;
  };
}

const AXE = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** Runs axe. Adds its script only once to each document, because the script is half a megabyte. */
async function findViolations(page: Page, options: RunOptions): Promise<Result[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(AXE);
  return page.evaluate(
    async (given) => {
      const { axe } = window as unknown as { axe: typeof import('axe-core') };
      return (await axe.run(document, given)).violations;
    },
    { iframes: false, resultTypes: ['violations'], ...options } satisfies RunOptions,
  );
}

async function scan(page: Page, contrast: boolean) {
  // Watch for changes from the start. A dialog may open after the waits below, and still be fading in during the scan.
  const changes = await page.evaluateHandle(watchForChanges);
  // Wait for the final colours. Text that is dimmed while loading, or still fading in, has too little contrast.
  await expect(page.locator('[aria-busy=true]:not(button, ion-button)')).toHaveCount(0);
  await page.evaluate(loadIconFonts);
  await expect.poll(() => page.evaluate(findMissingIcons), 'icons that are missing').toEqual([]);
  await waitForAnimations(page);
  const violations = await findViolations(page, {
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
    rules: { 'color-contrast': { enabled: contrast } },
  });
  return { violations, changed: await changes.evaluate((hasChanged) => hasChanged()) };
}

/**
 * Fails on a WCAG 2.2 AA violation. Runs automatically on each test's last screen, so call it only for earlier screens.
 * Where `expectContrastInAllThemes` checks the colours, pass `contrast: false`.
 */
export async function expectAccessible(page: Page, { contrast = true } = {}): Promise<void> {
  const firstScan = await scan(page, contrast);
  // If the page changed during the scan, scan again: a deferred view renders its buttons a frame before their labels.
  let { violations } = firstScan.changed && firstScan.violations.length > 0 ? await scan(page, contrast) : firstScan;
  if (violations.some(({ id }) => id === 'target-size')) {
    // Measure the size of buttons and links again without toasts, which may cover them briefly at any moment.
    const hiding = await page.addStyleTag({ content: 'pv-notification { display: none !important }' });
    const uncovered = await findViolations(page, { runOnly: { type: 'rule', values: ['target-size'] } });
    violations = [...violations.filter(({ id }) => id !== 'target-size'), ...uncovered];
    await hiding.evaluate((style) => style.parentNode?.removeChild(style));
  }
  const descriptions = violations.flatMap(({ id, nodes }) =>
    nodes.map((node) => `${id}: ${node.html.slice(0, 160)} ${node.failureSummary ?? ''}`),
  );
  expect(descriptions, 'accessibility violations').toEqual([]);
}

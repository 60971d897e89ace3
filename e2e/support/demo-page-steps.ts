import { readFileSync } from 'node:fs';
import { expect, test, type Locator, type Page } from '@playwright/test';
import { livePollingModuleOf } from '@sandbox/features/polls/records';
import type { SandboxEvent } from '@sandbox/platform/event';
import { demoPagePath, type DemoPage } from './demo-pages';
import { navigateInApp, notFoundPage, softStep } from './navigation';

/** Local storage that turns on the experimental features, such as the posters. */
export const EXPERIMENTAL_MODE_ON = { 'experimental-mode': 'on' };

/** Finds all loading spinners, except in video cards, which show a spinner until they are scrolled into view. */
export const spinners = (page: Page) =>
  page.locator('pv-loading-spinner:not(pv-video-card *)').getByRole('progressbar');

function textsOf(language: string): Record<string, string> {
  return JSON.parse(readFileSync(`src/assets/i18n/${language}.json`, 'utf8')) as Record<string, string>;
}

const ENGLISH = textsOf('en');
const ARABIC = textsOf('ar');

/** Returns the text itself and, if it comes from the app's English translation file, its Arabic translations. */
export const inBothLanguages = (text: string): string[] => [
  text,
  ...Object.keys(ENGLISH).flatMap((key) => (ENGLISH[key] === text ? (ARABIC[key] ?? []) : [])),
];

/** Removes the current live poll. Otherwise, the page of the live polls would redirect to this poll. */
export function unlinkLivePoll(event: SandboxEvent): void {
  livePollingModuleOf(event).livepollgroup = null;
}

/**
 * Opens an empty page, and then the demo page, so that no check mistakes the previous page's content for the new
 * page's.
 */
export async function openDemoPage(page: Page, event: string, demoPage: DemoPage): Promise<void> {
  const emptyPath = `/${event}/user`;
  await navigateInApp(page, emptyPath);
  const empty = await notFoundPage(page).elementHandle();
  await navigateInApp(page, demoPagePath(demoPage, event), demoPage.state);
  // Wait until the demo page has replaced the empty page, or until a guard has rejected the demo page and restored the
  // old URL.
  await expect
    .poll(() => empty.evaluate((shown, path) => !shown.isConnected || location.pathname === path, emptyPath))
    .toBe(true);
}

/** Returns a locator for the text that only the loaded page shows, in English or Arabic. */
export function expectedContentOf(page: Page, { shows }: Pick<DemoPage, 'shows'>): Locator {
  const main = page.getByRole('main');
  return inBothLanguages(shows)
    .flatMap((text) => [main.getByText(text), main.getByTitle(text), main.getByAltText(text), main.getByLabel(text)])
    .reduce((either, locator) => either.or(locator))
    .filter({ visible: true });
}

export async function expectDemoPageLoaded(page: Page, demoPage: Pick<DemoPage, 'shows' | 'alert'>): Promise<void> {
  if (demoPage.alert) {
    const alert = page.getByRole('alertdialog').filter({ hasText: demoPage.alert });
    await alert.getByRole('button').click();
    await expect(page.locator('ion-alert')).toHaveCount(0);
  }
  await expect(expectedContentOf(page, demoPage).first()).toBeVisible();
  await expect(spinners(page)).toHaveCount(0);
}

/**
 * Runs in the page: returns the large elements that scroll horizontally. Ignores elements that are meant to scroll:
 * calendars, video rows, and organisers' content that is too wide.
 */
function findOverflow(): string[] {
  const scrollers = [
    ...document.querySelectorAll('html, main, main :not(pv-video-row > .row, pv-calendar, .too-wide)'),
  ].map((element) => [element, element.shadowRoot?.querySelector('[part=scroll]') ?? element] as const);
  return scrollers
    .filter(([, box]) => box.clientHeight > innerHeight / 2 && box.scrollWidth > box.clientWidth + 1)
    .filter(([element, box]) => element.matches('html, main') || /auto|scroll/.test(getComputedStyle(box).overflowY))
    .map(([element, box]) => `${element.localName}.${element.className}: ${box.scrollWidth} px in ${box.clientWidth}`);
}

export async function expectNoHorizontalScroll(page: Page): Promise<void> {
  await expect
    .poll(() => page.evaluate(findOverflow), { message: 'elements that scroll horizontally', timeout: 5000 })
    .toEqual([]);
}

/** Checks each page in its own step. Continues after a failure, so that one run reports all faulty pages. */
export async function checkEachPage(pages: DemoPage[], check: (demoPage: DemoPage) => Promise<void>): Promise<void> {
  test.setTimeout(test.info().timeout + pages.length * 10_000);
  for (const demoPage of pages) await softStep(demoPage.path, () => check(demoPage));
}

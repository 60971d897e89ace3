import type { AppTheme } from '@core/app/app-settings.model';
import type { Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { settingsOf } from '@sandbox/platform/settings';
import { expectContrastInAllThemes } from '../support/contrast';
import {
  EXPERIMENTAL_MODE_ON,
  expectDemoPageLoaded,
  expectNoHorizontalScroll,
  openDemoPage,
  unlinkLivePoll,
  checkEachPage,
} from '../support/demo-page-steps';
import { demoPagePath, DEMO_PAGES, ATTENDEE_PAGES, VISITOR_ONLY_PAGES } from '../support/demo-pages';
import { expect, expectAccessible, NARROWEST_VIEWPORT, PHONE, test } from '../support/journey';
import { button } from '../support/locators';
import { notFoundPage } from '../support/navigation';

const DESKTOP = { width: 1440, height: 900 };
const ATTENDEE = { as: CAST.maya, storage: EXPERIMENTAL_MODE_ON };
const SHARDS = 3;

async function expectAccessibleAtEverySize(page: Page, theme: AppTheme): Promise<void> {
  await expectAccessible(page, { contrast: false });
  await page.setViewportSize(PHONE.viewport);
  await expectAccessible(page, { contrast: false });
  await expectContrastInAllThemes(page, theme);
  await page.setViewportSize(NARROWEST_VIEWPORT);
  await expectNoHorizontalScroll(page);
}

test.beforeEach(({ sandbox }) => ['demo', 'rtl'].forEach((name) => unlinkLivePoll(sandbox.event(name))));

for (let shard = 0; shard < SHARDS; shard++) {
  test(`every page loads, is accessible and fits 320 px (${shard + 1} of ${SHARDS})`, async ({ page, visit, demo }) => {
    await visit('/demo/404', ATTENDEE);
    await expect(button(page, 'Profile')).toBeVisible();
    const pages = ATTENDEE_PAGES.filter((_, index) => index % SHARDS === shard);
    await checkEachPage(pages, async (demoPage) => {
      await page.setViewportSize(DESKTOP);
      await openDemoPage(page, 'demo', demoPage);
      await expectDemoPageLoaded(page, demoPage);
      await expectAccessibleAtEverySize(page, settingsOf(demo).theme);
    });
  });
}

for (const [who, visitOptions, pages] of [
  ['an attendee', ATTENDEE, ATTENDEE_PAGES],
  ['a visitor', {}, VISITOR_ONLY_PAGES],
] as const) {
  test(`every page for ${who} fits the screen when the event is right to left`, async ({ page, visit }) => {
    await visit('/rtl/404', visitOptions);
    await expect(page.locator('pv-error404')).toBeVisible();
    await checkEachPage(pages, async (demoPage) => {
      await page.setViewportSize(NARROWEST_VIEWPORT);
      await openDemoPage(page, 'rtl', demoPage);
      await expectDemoPageLoaded(page, demoPage);
      // Pages whose path starts with "/" are outside the event, and don't use the event's language.
      await expect(page.getByRole('main')).toHaveCSS('direction', demoPage.path.startsWith('/') ? 'ltr' : 'rtl');
      await expectNoHorizontalScroll(page);
      await page.setViewportSize(DESKTOP);
      await expectNoHorizontalScroll(page);
    });
  });
}

test('a visitor can open every public page, and gets the login page instead of the others', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/404', { storage: EXPERIMENTAL_MODE_ON });
  await expect(button(page, 'Log In')).toBeVisible();
  await checkEachPage(DEMO_PAGES, async (demoPage) => {
    await page.setViewportSize(DESKTOP);
    await openDemoPage(page, 'demo', demoPage);
    const { only, shows, showsVisitors = shows } = demoPage;
    await expectDemoPageLoaded(page, { ...demoPage, shows: only === 'attendees' ? 'Email Address' : showsVisitors });
    if (only === 'visitors') await expectAccessibleAtEverySize(page, settingsOf(demo).theme);
  });
});

/** Clicks a link, and expects another page of `DEMO_PAGES` to load. Returns that page's path. */
async function openLink(page: Page, link: Locator): Promise<string> {
  const from = new URL(page.url()).pathname;
  const openedPage = () => {
    const { pathname } = new URL(page.url());
    return DEMO_PAGES.find((demoPage) => pathname !== from && demoPagePath(demoPage, 'demo') === pathname);
  };
  await link.click();
  await expect.poll(openedPage, `${String(link)} leads to a known page`).toBeDefined();
  await expectDemoPageLoaded(page, openedPage() ?? { shows: from });
  return new URL(page.url()).pathname;
}

test('a malformed URL shows the not-found page', async ({ page, visit }) => {
  for (const path of ['(user:profile)', 'modules/2/(side:agenda)', '100%', ';', `${'long/'.repeat(500)}way`]) {
    await test.step(path.slice(0, 30), async () => {
      await visit(`/demo/${path}`);
      await expect(notFoundPage(page)).toBeVisible();
    });
  }
  await visit('/demo/modules/2/agenda/list?from=100%');
  await expect(page.getByRole('heading', { name: 'Wednesday, 10 June' })).toBeVisible();
});

test('every entry of both menus and every link of the home page opens a page', async ({ page, visit, demo }) => {
  test.slow();
  await visit('/demo/install', ATTENDEE);
  const menu = page.getByRole('navigation', { name: 'Main Navigation' });
  for (const { id, name } of modulesOf(demo)) {
    const path = await openLink(page, menu.getByRole('link', { name, exact: true }));
    if (id !== MODULE_IDS.directLink) expect(path, name).toContain(`/modules/${id}/`);
  }

  const userPages = page.getByRole('navigation', { name: 'Profile navigation' }).getByRole('button', {
    name: /^(My |Edit Profile|Account Settings)/,
  });
  await button(page, 'Profile').click();
  await expect(userPages).toHaveCount(9);
  await button(page, 'Close sidebar').click();
  const openedPaths = new Set<string>();
  for (let index = 0; index < 9; index++) {
    await button(page, 'Profile').click();
    openedPaths.add(await openLink(page, userPages.nth(index)));
  }
  expect(openedPaths.size, 'different user pages').toBe(9);
  await openLink(page, button(page, 'Alerts'));

  for (const name of ['See what’s on today', 'Who is on stage', 'Find your way', 'Take it with you']) {
    await openLink(page, menu.getByRole('link', { name: 'Welcome' }));
    await openLink(page, page.getByRole('main').getByRole('button', { name }));
  }
});

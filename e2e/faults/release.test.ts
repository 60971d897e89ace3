import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import type { Sandbox } from '@sandbox/server';
import { fastForwardUntil } from '../support/clock';
import { feedPost } from '../support/feed-steps';
import { NEXT_RELEASE_FOLDER, PREVIEW_FOLDER } from '../support/global-setup';
import { expect, PHONE, test } from '../support/journey';
import { button } from '../support/locators';
import { logIn } from '../support/login-steps';
import { waitForServiceWorker } from '../support/service-worker';

const FEED = '/demo/modules/6/feed';
const PEOPLE = /\/demo\/modules\/3\/people/;

const commentField = (page: Page) => feedPost(page, 'Standing room').getByRole('textbox');
const openPeople = (page: Page) => page.getByRole('link', { name: 'Speakers' }).click();
const chatField = (page: Page) => page.getByRole('textbox', { name: 'Message' });
async function openChat(page: Page) {
  await button(page, 'Chat').click();
  await page
    .getByRole('dialog', { name: 'Messages' })
    .getByRole('button', { name: /Tom Lindqvist/ })
    .click();
}
const DIALOG_SCRIPT = basename(
  globSync(`${PREVIEW_FOLDER}/*.js`).find((path) => readFileSync(path, 'utf8').includes('alert-wrapper')) ?? '',
);

/**
 * Loads the script of the app's dialogs. Without this script, the browser would show its own prompt instead of a
 * dialog.
 */
const loadDialogs = (page: Page) =>
  page.evaluate(async (script) => {
    await import(`/${script}`);
  }, DIALOG_SCRIPT);

/** Waits until the app has prefetched its files, and then deploys the next release, which removes the old scripts. */
async function releaseNext(page: Page, sandbox: Sandbox) {
  // Wait for the script that the app prefetches last.
  await expect.poll(() => sandbox.fileTraffic.requests(`/${DIALOG_SCRIPT}`)).toHaveLength(1);
  await loadDialogs(page);
  sandbox.deploy(NEXT_RELEASE_FOLDER);
}

const pageLoadCount = (sandbox: Sandbox) =>
  sandbox.fileTraffic.requests(/\/demo\//).filter(({ headers }) => headers['sec-fetch-mode'] === 'navigate').length;

test('after a release, the next page opens with one reload, which keeps the login and drafts', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(FEED, { as: CAST.maya });
  await commentField(page).fill('Half a thought');
  await openChat(page);
  await chatField(page).fill('And another');
  await releaseNext(page, sandbox);

  await openPeople(page);
  await expect(page).toHaveURL(PEOPLE);
  await expect(page.getByText('Mateo Álvarez')).toBeVisible();
  await openChat(page);
  await expect(chatField(page)).toHaveValue('And another');
  await page.goBack();
  await expect(commentField(page)).toHaveValue('Half a thought');
  expect(pageLoadCount(sandbox)).toBe(2);
});

for (const [name, hasEnded] of [
  ['a login whose token is being refreshed is kept', false],
  ['a user who must log in again gets to the requested page', true],
] as const) {
  test(`after a release, ${name}`, async ({ page, visit, sandbox }) => {
    await visit(FEED, { as: CAST.maya });
    await expect(commentField(page)).toBeVisible();
    await releaseNext(page, sandbox);
    if (hasEnded) sandbox.logins.revokeAll();
    else sandbox.logins.expireTokens();
    const releaseResponse = sandbox.traffic.hold('/refresh-token/', { afterProcessing: true });
    await page.getByRole('link', { name: 'Activity Feed' }).click();
    await expect.poll(() => sandbox.traffic.requests('/refresh-token/')).toHaveLength(1);

    await openPeople(page);
    await expect(page.locator('#pv-splashscreen')).toBeVisible();
    releaseResponse();
    if (hasEnded) await logIn(page, CAST.maya.email);
    await expect(page).toHaveURL(PEOPLE);
    await expect(page.getByText('Mateo Álvarez')).toBeVisible();
    await expect(button(page, 'Chat')).toBeVisible();
    expect(sandbox.traffic.requests('/refresh-token/')).toHaveLength(1);
  });
}

test('after a release, a direct link opens its target', async ({ page, visit, sandbox }) => {
  await visit(FEED, { as: CAST.maya });
  await releaseNext(page, sandbox);
  await page.getByRole('link', { name: 'Opening Keynote' }).click();
  await expect(page).toHaveURL(/\/session\//);
  await expect(page.getByRole('heading', { name: 'The century of the city' })).toBeVisible();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('after a release, the Back button closes the open menu and keeps the page', async ({ page, visit, sandbox }) => {
    const openFromMenu = async (name: string) => {
      await button(page, 'Navigation Menu').click();
      await page.getByRole('link', { name }).click();
    };
    const menu = page.getByRole('navigation', { name: 'Main Navigation' });
    await visit(FEED, { as: CAST.maya });
    await openFromMenu('Exhibitors');
    await openFromMenu('Documents');
    await expect(page).toHaveURL(/document/);
    await releaseNext(page, sandbox);
    await openFromMenu('Speakers');
    await expect(page.getByText('Mateo Álvarez')).toBeVisible();

    await button(page, 'Navigation Menu').click();
    await expect(menu).toBeFocused();
    await page.goBack();
    await expect(menu).toBeHidden();
    await expect(page).toHaveURL(PEOPLE);
  });
});

test('after a release, the user can stay on a page with unsaved changes, and a pending save completes', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/user/profile', { as: CAST.maya });
  const about = page.getByRole('textbox', { name: 'Write something about yourself' });
  await about.fill('Maps the night trams');
  await releaseNext(page, sandbox);

  await openPeople(page);
  await button(page, 'Cancel').click();
  await expect(about).toHaveText('Maps the night trams');

  const release = sandbox.traffic.hold('/edit-profile/');
  await button(page, 'Save').click();
  await openPeople(page);
  await expect(page.locator('#pv-splashscreen')).toBeVisible();
  release();
  await expect(page).toHaveURL(PEOPLE);
  await expect(page.getByText('Mateo Álvarez')).toBeVisible();
  expect(sandbox.traffic.requests('PATCH /api/apps/demo/edit-profile/').map(({ status }) => status)).toEqual([200]);
});

test('an update to a new release restores the unsaved text on the open page', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await visit('/demo/user/profile', { as: CAST.maya });
  const about = page.getByRole('textbox', { name: 'Write something about yourself' });
  await about.fill('Maps the night trams');
  await releaseNext(page, sandbox);

  const fileChooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: /Profile Image/ }).click();
  await (await fileChooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() });
  const [loaded] = await Promise.all([page.waitForEvent('load'), button(page, 'Update').click()]);
  await expect(loaded.getByRole('textbox', { name: 'Write something about yourself' })).toHaveText(
    'Maps the night trams',
  );
});

test('opening a dialog whose script a release has removed offers an update, which asks before it reloads', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await visit(FEED, { as: CAST.maya });
  await commentField(page).fill('Half a thought');
  await releaseNext(page, sandbox);

  await page.getByRole('button', { name: "What's on your mind?" }).click();
  await button(page, 'Update').click();
  await expect(page.getByText('What you have typed here may be lost.')).toBeVisible();
  const [loaded] = await Promise.all([page.waitForEvent('load'), button(page, 'Confirm').click()]);
  await expect(commentField(loaded)).toHaveValue('Half a thought');
  await loaded.getByRole('button', { name: "What's on your mind?" }).click();
  await expect(page.getByRole('dialog')).toBeVisible();
});

test('a script that is missing even after an update causes no loop of reloads', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await visit(FEED, { as: CAST.maya });
  await expect(commentField(page)).toBeVisible();
  await page.waitForLoadState('networkidle');
  const endFault = sandbox.fileTraffic.fail('/chunk-', { status: 404 });
  const releaseSettings = sandbox.traffic.hold(/GET \/api\/apps\/demo\/$/);

  await openPeople(page);
  await expect(page).toHaveURL('/failed-to-load/demo');
  // The event's settings now load, but the page's scripts are still missing.
  releaseSettings();
  await page.waitForLoadState('networkidle');
  expect(pageLoadCount(sandbox)).toBe(3);
  endFault();
  await button(page, 'RETRY').click();
  await expect(page).toHaveURL(PEOPLE);
});

test.describe('with its service worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test('an update asks the user before it discards a video that is attached to an unsent post', async ({
    page,
    visit,
    sandbox,
    expectedErrors,
  }) => {
    expectedErrors.push(/^[\w$]+$/);
    await visit(FEED, { as: CAST.maya });
    await waitForServiceWorker(page);
    await page.reload();
    await button(page, "What's on your mind?").click();
    const fileChooser = page.waitForEvent('filechooser');
    await page.locator('ion-modal').getByRole('button', { name: 'Add Video' }).click();
    await (await fileChooser).setFiles({ name: 'clip.mp4', mimeType: 'video/mp4', buffer: Buffer.alloc(1024) });
    await expect(page.getByText('Video uploaded successfully').first()).toBeVisible();

    await loadDialogs(page);
    sandbox.deploy(NEXT_RELEASE_FOLDER);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await button(page, 'Update').click({ timeout: 45_000 });
    await expect(page.getByText('What you have typed here may be lost.')).toBeVisible();
  });

  test('the app offers a new release when it becomes visible, and opens offline after the update', async ({
    page,
    context,
    visit,
    sandbox,
    expectedErrors,
  }) => {
    // Offline, the app logs an error about the missing configuration. The logged text is only the error's class name,
    // which the build has minified.
    expectedErrors.push(/^[\w$]+$/);
    await visit(FEED, { as: CAST.maya });
    await waitForServiceWorker(page);
    await page.reload();
    await commentField(page).fill('Half a thought');

    await loadDialogs(page);
    const main = page.locator('script[src^=main]');
    const oldScript = (await main.getAttribute('src')) ?? '';

    sandbox.deploy(NEXT_RELEASE_FOLDER);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await button(page, 'Update').click({ timeout: 45_000 });
    await button(page, 'Confirm').click();
    await expect(main).not.toHaveAttribute('src', oldScript);
    await expect(commentField(page)).toHaveValue('Half a thought');
    // The app must open offline even after it has requested its sounds, as it does after a tap.
    await expect.poll(() => sandbox.fileTraffic.requests('/assets/sounds/').length).toBeGreaterThan(0);
    await waitForServiceWorker(page);
    await context.setOffline(true);
    await page.reload();
    await expect(page.getByRole('heading', { name: 'You are currently offline' })).toBeVisible();
    await context.setOffline(false);
    await fastForwardUntil(page, (expectNow) => expectNow(commentField(page)).toBeVisible());
  });
});

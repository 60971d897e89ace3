import type { Page } from '@playwright/test';
import { submissionsOf } from '@sandbox/features/abstracts/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { button } from '../support/locators';
import { logIn } from '../support/login-steps';
import { pullToRefresh } from '../support/pull-to-refresh';

const POSTERS = '/demo/modules/14/abstracts';
const storage = { 'experimental-mode': 'on' };
const cards = (page: Page) => page.getByRole('main').getByRole('listitem');
const columns = (page: Page) =>
  cards(page).evaluateAll((all) => new Set(all.map((card) => card.getBoundingClientRect().x)).size);

test('the posters module redirects to the home page outside experimental mode', async ({ page, visit, sandbox }) => {
  await visit(`${POSTERS}/1`, { as: CAST.maya });
  await expect(page).toHaveURL(/modules\/1\/html/);
  expect(sandbox.traffic.requests('/abstracts/')).toEqual([]);
});

test('posters load page by page, in three layouts, and keep their tag filter when the user returns', async ({
  page,
  visit,
  sandbox,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await visit(POSTERS, { as: CAST.maya, storage });
  await expect(cards(page)).toHaveCount(10);
  await expect.poll(() => columns(page)).toBe(3);
  await cards(page).last().scrollIntoViewIfNeeded();
  await expect(cards(page)).toHaveCount(14);
  await expectAccessible(page);
  await button(page, 'Display Abstracts in a list layout').click();
  await expect.poll(() => columns(page)).toBe(1);
  await button(page, 'Display Abstracts in a grid layout').click();
  await expect.poll(() => columns(page)).toBe(2);

  await page.getByRole('searchbox').fill('street');
  await expect(cards(page)).toHaveCount(3);
  await button(page, 'Show filter dialog').click();
  await page.getByRole('checkbox', { name: 'Nature' }).check();
  await page.getByRole('checkbox', { name: 'Energy' }).check();
  await expectAccessible(page);
  await button(page, 'Save Selection').click();
  await expect(cards(page)).toHaveCount(2);
  expect(sandbox.traffic.requests('/submissions/table/').at(-1)?.url).toContain(
    '?page=1&limit=10&offset=0&search=street&tags=Energy&tags=Nature',
  );

  await page.getByRole('link', { name: 'Street trees and summer heat' }).click();
  await expect(page).toHaveURL(`${POSTERS}/1`);
  await page.goBack();
  await expect(cards(page)).toHaveCount(2);
  await button(page, 'Show filter dialog').click();
  await button(page, 'Clear Selected').click();
  await button(page, 'Save Selection').click();
  await expect(cards(page)).toHaveCount(3);
});

test('an image poster zooms within its limits, shows its survey, and can be liked', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(`${POSTERS}/2`, { as: CAST.maya, storage });
  await expect(page.getByText('How useful is this work to you?')).toBeVisible();
  await expect(page.getByRole('tab')).toHaveText([/Feedback/]);

  const image = page.getByRole('img', { name: 'School streets, one year on' });
  const slider = page.getByRole('slider', { name: 'Zoom' });
  await button(page, 'Zoom out').click();
  await button(page, 'Zoom in').click();
  await expect(image).toHaveCSS('transform', /^matrix\(2,/);
  await slider.fill('5');
  await button(page, 'Zoom in').click();
  await expect(image).toHaveCSS('transform', /^matrix\(5,/);
  await image.locator('../../../..').dblclick();
  await expect(slider).toHaveValue('1');
  expect(sandbox.fileTraffic.requests('/assets/pdf/')).toEqual([]);

  const like = button(page, 'Like or unlike this abstract');
  await like.click();
  await expect(like.locator('..')).toContainText('35');
  expect(sandbox.traffic.requests('/like/')[0]?.body).toBe(true);
  await page.reload();
  await expect(like).toHaveAttribute('aria-pressed', 'true');
});

test('a link in a poster opens another poster, and the Back button returns to the first one', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  findByIdOr404(submissionsOf(demo), 2).description = `<a href="${sandbox.origin}${POSTERS}/4">A related study</a>`;
  const firstTitle = findByIdOr404(submissionsOf(demo), 2).title;
  const secondTitle = findByIdOr404(submissionsOf(demo), 4).title;
  await visit(`${POSTERS}/2`, { as: CAST.maya, storage });
  await button(page, 'Zoom in').click();
  await page.getByRole('link', { name: 'A related study' }).click();
  await expect(page.getByRole('img', { name: secondTitle })).toBeVisible();
  await expect(page.getByRole('slider', { name: 'Zoom' })).toHaveValue('1');
  await page.goBack();
  await expect(page.getByRole('img', { name: firstTitle })).toBeVisible();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test("a PDF poster is rendered and downloaded, and its audio commentary keeps playing on the survey's tab", async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(`${POSTERS}/1`, { as: CAST.maya, storage });
    const canvas = page.getByRole('group', { name: 'Page 1' }).locator('canvas');
    const corner = () =>
      canvas.evaluate((sheet: HTMLCanvasElement) => sheet.getContext('2d')?.getImageData(4, 4, 1, 1).data.join());
    await expect.poll(corner, { timeout: 15_000 }).toBe('22,101,52,255');
    await expectAccessible(page);
    await button(page, 'Next page').click();
    await expect(page.getByText('2 / 2')).toBeVisible();
    const linked = page.context().waitForEvent('page');
    await page.getByRole('group', { name: 'Page 2' }).getByRole('link').click();
    await expect(await linked).toHaveURL(/posters\/1\/poster.svg/);
    await button(page, 'Download').click();
    await expect
      .poll(() => sandbox.traffic.requests('/posters/1/download/?token=').map(({ status }) => status))
      .toEqual([200, 200]);

    await page.bringToFront();
    const position = page.getByRole('slider', { name: 'Position', includeHidden: true });
    await expect(position).toBeDisabled();
    await button(page, 'Play').click();
    await expect(page.getByText('00:17')).toBeVisible();
    await position.fill('50');
    await page.getByRole('tab', { name: 'Feedback' }).click();
    await expect(page.getByText('How useful is this work to you?')).toBeVisible();
    await expect(position).toHaveAttribute('aria-valuetext', /00:1\d/);

    await page.getByRole('tab', { name: 'Content' }).click();
    await button(page, 'Stop').click();
    await expect(position).toHaveValue('0');
    await button(page, 'Volume').click();
    await expect(page.getByRole('slider', { name: 'Volume' })).toHaveValue('0.5');
  });

  test('pulling to refresh loads a poster that has failed to load', async ({ page, visit, sandbox }) => {
    const endFault = sandbox.traffic.fail('/submissions/2/');
    await visit(`${POSTERS}/2`, { as: CAST.maya, storage });
    await expect(page.locator('pv-no-data')).toBeVisible();
    endFault();
    await pullToRefresh(page);
    await expect(page.getByRole('img', { name: 'School streets, one year on' })).toBeVisible();
  });

  test('a broken PDF or image shows an error instead of a spinner, next to the rest of the page', async ({
    page,
    visit,
    sandbox,
    demo,
    expectedErrors,
  }) => {
    // On a slow machine, the PDF library may receive the 404 before it listens for errors. The browser then logs only
    // the error's class name, which the build has minified.
    expectedErrors.push(/^[\w$]+$/);
    sandbox.traffic.fail('/posters/1/download/', { status: 404 });
    findByIdOr404(submissionsOf(demo), 2).displayed_image = `${sandbox.apiOrigin}/missing.png`;
    for (const id of [1, 2]) {
      await visit(`${POSTERS}/${id}`, { as: CAST.maya, storage });
      await expect(page.getByText('The poster could not be loaded')).toBeVisible({ timeout: 15_000 });
      await expect(page.getByRole('progressbar')).toHaveCount(0);
      await expect(page.getByRole('heading', { name: 'Presenters' })).toBeVisible();
    }
  });
});

test('a visitor who likes a poster logs in first, and then returns to the poster', async ({ page, visit }) => {
  await visit(`${POSTERS}/2`, { storage });
  const like = button(page, 'Like or unlike this abstract');
  await like.click();
  await logIn(page, CAST.maya.email);
  await expect(page).toHaveURL(`${POSTERS}/2`);
  await expect(like).toBeVisible();
});

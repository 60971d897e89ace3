import type { Page } from '@playwright/test';
import { companiesOf } from '@sandbox/features/companies/records';
import { LOCATIONS } from '@sandbox/features/maps/locations';
import { mapsOf } from '@sandbox/features/maps/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { pullToRefresh } from '../support/pull-to-refresh';
import { tryAgain } from '../support/try-again';

test.use(PHONE);

const pins = (page: Page) => page.getByRole('button', { name: 'Map marker' });
const popup = (page: Page) => page.locator('.leaflet-popup-content');
const planWidth = async (page: Page) =>
  (await page.getByRole('img', { name: 'Harbour Exchange' }).boundingBox())?.width;

test('a session\'s location zooms to its pin, and "See all" shows the other pins again', async ({ page, visit }) => {
  await visit('/demo/session/203', { as: CAST.maya });
  await page.getByRole('button', { name: /Harbour Hall/ }).click();

  await expect(page).toHaveURL(/\/map\/1\?pindrops=11$/);
  await expect(popup(page)).toHaveText('Harbour Hall');
  await expect(pins(page)).toHaveCount(1);
  await expect.poll(() => planWidth(page)).toBe(800);
  await expect(page).toHaveTitle(/Harbour Exchange/);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'See all' }).click();
  await expect(pins(page)).toHaveCount(7);
  await expect(popup(page)).toBeHidden();
  await expect(page.getByRole('button', { name: 'See all' })).toBeHidden();
  await expect.poll(() => planWidth(page)).toBeLessThan(390);

  await page.getByTitle('Canal Studio').click();
  await expect(popup(page)).toHaveText('Canal Studio');
  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(popup(page)).toBeHidden();
  await page.getByTitle('Canal Studio').click();
  await expect(popup(page)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(popup(page)).toBeHidden();
  await page.getByRole('button', { name: 'Zoom in' }).click();
  await expect.poll(() => planWidth(page)).toBeGreaterThan(600);

  // Leaving the page during the zoom animation must cause no errors on the next page.
  await page.getByRole('button', { name: 'Zoom in' }).click();
  await page.goBack();
  await expect(page.getByRole('button', { name: /Harbour Hall/ })).toBeVisible();
});

test('a plan stays fully visible when the phone is rotated, and cannot be dragged out of view', async ({
  page,
  visit,
}) => {
  await visit('/demo/map/1');
  const plan = page.getByRole('img', { name: 'Harbour Exchange' });
  await expect.poll(() => planWidth(page)).toBeGreaterThan(340);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => planWidth(page)).toBeLessThan(330);
  await expect(plan).toBeInViewport({ ratio: 1 });

  for (let drags = 0; drags < 3; drags++) {
    await page.mouse.move(100, 100);
    await page.mouse.down();
    await page.mouse.move(700, 350, { steps: 5 });
    await page.mouse.up();
  }
  await expect(plan).toBeInViewport({ ratio: 0.2 });
});

test("a company's location zooms to its pin", async ({ page, visit, demo }) => {
  const [company] = companiesOf(demo);
  await visit(`/demo/company/${company?.id}`, { as: CAST.maya });
  await page.getByRole('button', { name: LOCATIONS.expo.location_name }).click();
  await expect(popup(page)).toHaveText(LOCATIONS.expo.location_name);
  await expect(pins(page)).toHaveCount(1);
});

test('the user searches the list and opens a street map in an iframe', async ({ page, visit }) => {
  await visit('/demo/modules/15');
  const rows = page.getByRole('main').getByRole('listitem');
  await expect(rows).toHaveCount(3);
  await expectAccessible(page);
  await page.getByRole('searchbox').fill('GETTING');
  await expect(rows).toHaveCount(1);
  await rows.click();
  await expect(page.frameLocator('iframe').getByRole('heading', { name: 'Street map' })).toBeVisible();
});

test("an organiser's pin and iframe URL cannot run scripts", async ({ page, visit, demo }) => {
  const markup = '"><img src=x onerror=alert(1)>';
  Object.assign(findByIdOr404(findByIdOr404(mapsOf(demo), 1).pindrops, 11), { location_name: markup, color: markup });
  findByIdOr404(mapsOf(demo), 3).google_link = 'javascript:alert(1)';

  await visit('/demo/map/1?pindrops=11');
  await expect(popup(page)).toHaveText(markup);
  await expect(pins(page).locator('span')).toHaveCSS('color', 'rgb(88, 52, 112)');
  await expect(page.locator('img[src=x]')).toHaveCount(0);

  await visit('/demo/map/3');
  await expect(page).toHaveTitle(/Getting to the venue/);
  await expect(page.locator('iframe')).toHaveCount(0);
});

test('a pull to refresh loads a failed map, but an unknown map or image opens the not-found page', async ({
  page,
  visit,
  sandbox,
}) => {
  const endFault = sandbox.traffic.fail('GET /api/apps/demo/maps/');
  await visit('/demo/map/1');
  await expect(page.locator('pv-no-data')).toBeVisible();
  endFault();
  await pullToRefresh(page);
  await expect(pins(page)).toHaveCount(7);

  findByIdOr404(mapsOf(sandbox.event('demo')), 2).image = `${sandbox.apiOrigin}/pictures/maps/lost/plan.svg`;
  for (const id of [2, 99]) {
    await visit(`/demo/map/${id}`);
    await expect(page).toHaveURL(/\/demo\/404$/);
  }
});

test('if the image of a plan fails to load, "Try again" loads it', async ({ page, visit }) => {
  const plan = /\/pictures\/maps\/.*\.svg/;
  await page.route(plan, (route) => route.abort());
  await visit('/demo/map/1');
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  await expect(page).toHaveURL(/\/map\/1$/);
  await page.unroute(plan);
  await tryAgain(page);
  await expect(pins(page)).toHaveCount(7);
});

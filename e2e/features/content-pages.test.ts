import { iframeModulesOf } from '@sandbox/features/iframe/records';
import { widgetColumnsOf } from '@sandbox/features/widgets/records';
import { valueOr404 } from '@sandbox/http/requests';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, PHONE, test } from '../support/journey';

test.use(PHONE);

test('an info page shows its panels, and a related entry opens its page or runs its actions', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/modules/16/infobooth');
  const rows = page.getByRole('main').getByRole('listitem');
  await expect(rows).toHaveCount(6);
  await expectAccessible(page);
  await page.getByRole('searchbox').fill('getting');
  await expect(rows).toHaveCount(1);
  await rows.click();

  await expect(page).toHaveTitle(/^Getting here/);
  await expect(page.getByRole('main').getByRole('heading', { level: 2 })).toHaveText([
    'By train and tram',
    'By bike',
    'More',
  ]);
  await expectAccessible(page);
  const release = sandbox.traffic.hold('/booths/3/');
  await page.getByRole('button', { name: 'Access for everyone' }).click();
  await expect(page.getByRole('heading', { name: 'Getting here' })).toHaveCount(0);
  release();
  await expect(page.getByText('hearing loop')).toBeInViewport();
  await page.getByRole('button', { name: 'Floor plan' }).click();
  await expect(page).toHaveURL(/\/demo\/map\/1$/);
});

test("headings are readable on an event's dark background", async ({ page, visit, demo }) => {
  settingsOf(demo).theme.background_color = '#14122b';
  await visit('/demo/info-page/1');
  await expect(page.getByRole('heading', { name: 'More' })).toBeVisible();
  await expectAccessible(page);
  await visit('/demo/modules/11/live-stream');
  await expect(page.getByRole('heading', { name: 'Active (2)' })).toBeVisible();
});

test('an info page with an id that is no number shows "no data" without a request', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/infobooth/..%2Fpeoples');
  await expect(page.locator('pv-no-data')).toBeVisible();
  expect(sandbox.traffic.requests(/booths|peoples\//)).toEqual([]);
});

test("widget tiles keep the organiser's proportions and run their actions", async ({ page, visit, demo, sandbox }) => {
  valueOr404(widgetColumnsOf(demo)[2]).icon_image = 'x"), url("https://evil.test/';
  await visit('/demo/modules/17');
  const tile = (name: string) => page.locator('pv-widget', { hasText: name });
  await expect(tile('Wi-Fi')).toBeVisible();
  const wide = valueOr404(await tile('today').boundingBox());
  const half = valueOr404(await tile('Wi-Fi').boundingBox());
  expect(wide.height / wide.width).toBeCloseTo(0.4);
  expect(half.width / wide.width).toBeCloseTo(0.5);
  expect(half.height / wide.width).toBeCloseTo(0.5);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Wi-Fi' }).click();
  await expect(page.getByText('Horizon Guest')).toBeVisible();

  sandbox.traffic.fail('/widget-cols/');
  await page.goBack();
  await expect(page.getByText('Not much going on around here')).toBeVisible();
});

test('an iframe module embeds only web pages, and keeps its last URL if a reload fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const departures = page.frameLocator('iframe').getByText('Departures from North Quay');
  await visit('/demo/info-page/1');
  await page.getByRole('link', { name: 'Plan your journey' }).click();
  await expect(departures).toBeVisible();
  await expectAccessible(page);

  await page.goBack();
  const endFault = sandbox.traffic.fail('/module-types/iframe/');
  await page.getByRole('link', { name: 'Plan your journey' }).click();
  await expect(departures).toBeVisible();

  endFault();
  valueOr404(iframeModulesOf(demo)[0]).iframe_url = 'javascript:alert(1)';
  await page.reload();
  await expect(page.getByText('This module is currently empty!')).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);
});

import type { Page } from '@playwright/test';
import { companiesOf, companyVisibilityOf } from '@sandbox/features/companies/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { pullToRefresh } from '../support/pull-to-refresh';

const rowsOf = (page: Page) => page.getByRole('main').getByRole('listitem');
const actionsOf = (page: Page) => page.locator('pv-company-detail-action-buttons ion-button').filter({ visible: true });

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the user browses and searches companies and their groups', async ({ page, visit, sandbox }) => {
    await visit('/demo/modules/5/companies');
    const rows = rowsOf(page);
    await expect(rows).toHaveCount(12);
    await expect(rows.first()).toContainText('Atlas Urban Lab');
    await expect(page.getByRole('main').locator('pv-banner-ad')).toHaveCount(2);
    await expectAccessible(page);

    await page.getByRole('searchbox').fill('MOBIL');
    await page.getByRole('searchbox').press('Enter');
    await expect(page.getByRole('searchbox'), 'closes the phone’s keyboard').not.toBeFocused();
    await expect(page.getByText('No Results')).toBeVisible();
    await page.getByLabel('Filter list').selectOption('Groups');
    await expect(rows).toHaveText([/Mobility/]);

    await pullToRefresh(page);
    await expect.poll(() => sandbox.traffic.requests('/companygroups/')).toHaveLength(2);
    await page.getByRole('button', { name: 'Mobility' }).click();
    await expect(rows.getByRole('heading')).toHaveText(['Loop Logistics', 'Lumen Transit', 'Veloway']);

    await page.getByRole('button', { name: 'Veloway' }).click();
    await expect(page).toHaveTitle(/Veloway/);
    await expect(actionsOf(page)).toHaveText([/Email/, /Website/, /Call/]);
  });
});

test('a company’s page has the company’s colours, and the next page doesn’t keep them', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  findByIdOr404(companiesOf(demo), 1).about = '<a href="/demo/company/4">Our neighbour</a>';
  findByIdOr404(companiesOf(demo), 4).about = '<a href="/demo/company/2">Next door</a>';
  settingsOf(demo).theme.primary_color = '#112233';
  await visit('/demo/company/1', { as: CAST.maya });
  const email = page.getByRole('button', { name: 'Email' });
  await expect(email).toHaveCSS('background-color', 'rgb(180, 67, 14)');
  await expectAccessible(page);

  await page.getByRole('link', { name: 'Our neighbour' }).click();
  await expect(page.getByRole('heading', { name: 'Northwater' })).toBeVisible();
  await expect(email).toHaveCSS('background-color', 'rgb(17, 34, 51)');

  sandbox.traffic.fail('/companies/2/');
  await page.getByRole('link', { name: 'Next door' }).click();
  await expect(page.locator('pv-no-data')).toBeVisible();
  await expect(page.getByText('Northwater')).toBeHidden();
  await expect(page).toHaveURL(/company\/2$/);
});

test('only the meeting button waits for the bookable representatives, and hidden fields stay hidden', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  Object.assign(companyVisibilityOf(demo), { email: false, youtube: undefined });
  const release = sandbox.traffic.hold('/uncached-table/');
  await visit('/demo/company/2', { as: CAST.priya });
  await expect(actionsOf(page)).toHaveText([/Chat/, /Website/, /Call/, /Leave your business card/]);
  await expect(page.locator('pv-social-media')).toHaveCount(2);
  release();
  await expect(page.getByRole('button', { name: 'Schedule Meeting' })).toBeVisible();

  await page.getByRole('button', { name: 'Leave your business card' }).click();
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect.poll(() => sandbox.traffic.requests(/POST .*exchange/).at(-1)?.body).toMatchObject({ is_company: true });

  await page.getByRole('button', { name: 'Nikolai Sokolov' }).click();
  await expect(page).toHaveURL(/people\/29$/);

  personById(demo, CAST.priya.id).meeting_booking_allowed = false;
  await visit('/demo/company/2', { as: CAST.priya });
  await expect(actionsOf(page)).toHaveText([/Chat/, /Website/, /Call/, /Leave your business card/]);
});

test('a visitor can open the address on a map, but must log in for a video call', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const address = 'Unit #4, Dock & Quay + Annex';
  findByIdOr404(companiesOf(demo), 2).address = address;
  sandbox.config.mapsSearchUrl = `${sandbox.thirdPartyOrigin}/outside/sponsors/5/`;
  await visit('/demo/company/2');

  const [map] = await Promise.all([page.context().waitForEvent('page'), page.getByLabel('Show on a map').click()]);
  await expect(map).toHaveURL((url) => url.searchParams.get('q') === address);
  await map.close();

  await expect(page.getByLabel('Send a message')).toHaveCount(0);
  await page.getByLabel('Video Call').first().click();
  await expect(page.getByText('You must be logged in to start a video chat')).toBeVisible();
  await expect.poll(() => page.context().pages()).toHaveLength(1);
  expect(sandbox.traffic.requests('/invite-to-call/')).toEqual([]);
});

test('a company’s URL may have text after the id, and the company’s links may lack a scheme', async ({
  page,
  visit,
  demo,
}) => {
  Object.assign(findByIdOr404(companiesOf(demo), 4), {
    website: 'acme.com',
    socialinfo: [{ site: 'linkedin', info: 'acme' }],
  });
  await visit('/demo/company/4-northwater');
  await expect(page.getByRole('heading', { name: 'Northwater' })).toBeVisible();

  const openedUrls: string[] = [];
  await page.exposeFunction('open', (url: string) => void openedUrls.push(url));
  await page.getByRole('button', { name: 'linkedin' }).click();
  await page.getByRole('button', { name: 'Website' }).click();
  await page.getByRole('button', { name: 'Open website' }).click();
  await expect
    .poll(() => openedUrls)
    .toEqual([expect.stringMatching(/\/linkedin\/company\/acme$/), 'https://acme.com/']);
});

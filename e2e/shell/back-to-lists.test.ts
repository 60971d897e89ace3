import type { Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { peopleOf } from '@sandbox/platform/people';
import { expect, PHONE, test } from '../support/journey';

test.use(PHONE);

const rowsOf = (page: Page) => page.getByRole('main').locator('[data-row]');
const heightOnScreen = async (row: Locator) => (await row.boundingBox())?.y ?? NaN;
const expectAt = (place: number, row: Locator) =>
  expect.poll(async () => Math.abs((await heightOnScreen(row)) - place)).toBeLessThan(2);

/** Brings a row to the middle of the screen, and says how to find it again. */
async function readOnTo(page: Page, index: number) {
  const row = rowsOf(page).nth(index);
  await row.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const found = page.getByRole('main').locator(`[data-row="${await row.getAttribute('data-row')}"]`);
  await expect(found).toBeInViewport();
  return found;
}

test('whoever has looked through thousands of people comes back to where they were, and starts afresh by the menu', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/large/modules/4/people', { as: CAST.maya });
  const offsets = () =>
    sandbox.traffic.requests('/peoples/table/').map(({ url }) => Number(/offset=(\d+)/.exec(url)?.[1]));
  const first = await rowsOf(page).first().getAttribute('data-row');
  for (const count of [40, 80, 120]) {
    await expect(rowsOf(page)).toHaveCount(count);
    await rowsOf(page).last().scrollIntoViewIfNeeded();
  }
  await expect(rowsOf(page).first()).not.toHaveAttribute('data-row', String(first));
  const person = await readOnTo(page, 60);
  const place = await heightOnScreen(person);

  // Meanwhile somebody further up leaves, and the sponsor's banner takes its time.
  const people = peopleOf(sandbox.event('large'));
  people.splice(
    people.findIndex(({ id }) => String(id) === first),
    1,
  );
  const asked = offsets().length;
  await person.click();
  await expect(page).toHaveURL(/\/people\/\d+$/);
  const release = sandbox.traffic.hold(/banner/);
  await page.goBack();
  await expectAt(place, person);
  expect(offsets().slice(asked)).not.toContain(0);
  release();
  await expect(page.locator('pv-banner-ad img').first()).toBeAttached();
  await expectAt(place, person);

  await person.click();
  await expect(page).toHaveURL(/\/people\/\d+$/);
  // A page enters the app's history after 300 ms of quiet.
  await page.clock.runFor(300);
  await page.getByRole('button', { name: 'Navigation Back' }).click();
  await expectAt(place, person);
});

test('a list comes back with its search, its tab and its day, and a fresh visit starts anew', async ({
  page,
  visit,
}) => {
  await visit('/large/modules/2/agenda/list', { as: CAST.maya });
  await page.getByRole('button', { name: 'Go to next date' }).click();
  const day = page.getByRole('heading', { name: 'Thursday, 11 June 2026' });
  await expect(day).toBeVisible();
  await expect(page).toHaveURL(/activeDate=/);
  const session = await readOnTo(page, 7);
  const place = await heightOnScreen(session);
  await session.getByRole('button').nth(1).click();
  await expect(page).toHaveURL(/\/session\/\d+$/);
  await page.goBack();
  await expect(day).toBeVisible();
  await expectAt(place, session);

  await visit('/demo/modules/5/companies/list', { as: CAST.maya });
  const search = page.getByRole('searchbox');
  await search.fill('energy');
  await expect(rowsOf(page)).toHaveCount(1);
  await rowsOf(page).click();
  await expect(page).toHaveURL(/\/company\/\d+$/);
  await page.goBack();
  await expect(search).toHaveValue('energy');
  await expect(rowsOf(page)).toHaveCount(1);

  await rowsOf(page).click();
  await expect(page).toHaveURL(/\/company\/\d+$/);
  await page.getByRole('button', { name: 'Navigation Menu' }).click();
  await page.getByRole('link', { name: 'Exhibitors' }).click();
  await expect(search).toHaveValue('');
  await expect(rowsOf(page).nth(1)).toBeVisible();
});

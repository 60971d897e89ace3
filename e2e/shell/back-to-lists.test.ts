import type { Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { peopleOf } from '@sandbox/platform/people';
import { expect, PHONE, test } from '../support/journey';

test.use(PHONE);

const rowsOf = (page: Page) => page.getByRole('main').locator('[data-row]');
const topOf = async (row: Locator) => (await row.boundingBox())?.y ?? NaN;
const expectTopAt = (top: number, row: Locator) =>
  expect.poll(async () => Math.abs((await topOf(row)) - top)).toBeLessThan(2);

/** Scrolls to a row. Returns a locator that finds this row even after the row's index has changed. */
async function scrollToRow(page: Page, index: number) {
  const row = rowsOf(page).nth(index);
  await row.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const sameRow = page.getByRole('main').locator(`[data-row="${await row.getAttribute('data-row')}"]`);
  await expect(sameRow).toBeInViewport();
  return sameRow;
}

test('going back from a person’s page restores the scroll position in a list of thousands of people', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/large/modules/4/people', { as: CAST.maya });
  const offsets = () =>
    sandbox.traffic.requests('/peoples/table/').map(({ url }) => Number(/offset=(\d+)/.exec(url)?.[1]));
  const firstId = await rowsOf(page).first().getAttribute('data-row');
  for (const count of [40, 80, 120]) {
    await expect(rowsOf(page)).toHaveCount(count);
    await rowsOf(page).last().scrollIntoViewIfNeeded();
  }
  await expect(rowsOf(page).first()).not.toHaveAttribute('data-row', String(firstId));
  const person = await scrollToRow(page, 60);
  const top = await topOf(person);

  // Remove a person above the selected row, and let the banner ad load only after the return to the list. Neither
  // change may move the row.
  const people = peopleOf(sandbox.event('large'));
  people.splice(
    people.findIndex(({ id }) => String(id) === firstId),
    1,
  );
  const offsetCount = offsets().length;
  await person.click();
  await expect(page).toHaveURL(/\/people\/\d+$/);
  const release = sandbox.traffic.hold(/banner/);
  await page.goBack();
  await expectTopAt(top, person);
  expect(offsets().slice(offsetCount)).not.toContain(0);
  release();
  await expect(page.locator('pv-banner-ad img').first()).toBeAttached();
  await expectTopAt(top, person);

  await person.click();
  await expect(page).toHaveURL(/\/people\/\d+$/);
  // Wait until the app has added the page to its history, 300 ms after the last navigation.
  await page.clock.runFor(300);
  await page.getByRole('button', { name: 'Navigation Back' }).click();
  await expectTopAt(top, person);
});

test('going back restores the agenda’s day and a list’s search, and the menu opens the list without a search', async ({
  page,
  visit,
}) => {
  await visit('/large/modules/2/agenda/list', { as: CAST.maya });
  await page.getByRole('button', { name: 'Go to next date' }).click();
  const day = page.getByRole('heading', { name: 'Thursday, 11 June 2026' });
  await expect(day).toBeVisible();
  await expect(page).toHaveURL(/activeDate=/);
  const session = await scrollToRow(page, 7);
  const top = await topOf(session);
  await session.getByRole('button').nth(1).click();
  await expect(page).toHaveURL(/\/session\/\d+$/);
  await page.goBack();
  await expect(day).toBeVisible();
  await expectTopAt(top, session);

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

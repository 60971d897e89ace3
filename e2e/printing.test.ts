import { CAST } from '@sandbox/platform/cast';
import { expect, test } from './support/journey';

test('the whole day is printed, without the frame around it', async ({ page, visit }) => {
  await visit('/large/modules/2/agenda/list', { as: CAST.maya });
  const cards = page.locator('pv-agenda-card');
  await cards.first().waitFor();
  const total = Number(await cards.first().getAttribute('aria-setsize'));
  expect(await cards.count()).toBeLessThan(total);

  await page.emulateMedia({ media: 'print' });
  await page.evaluate(() => dispatchEvent(new Event('beforeprint')));
  await expect(cards).toHaveCount(total);
  await expect(page.getByRole('button', { name: 'Chat', exact: true })).toBeHidden();
  // The document is as high as all its cards. A box that scrolls would hide the rest of them on paper.
  const bottom = await cards.last().evaluate((card) => card.getBoundingClientRect().bottom + scrollY);
  expect(await page.evaluate(() => document.documentElement.scrollHeight)).toBeGreaterThanOrEqual(Math.floor(bottom));

  await page.evaluate(() => dispatchEvent(new Event('afterprint')));
  await expect.poll(() => cards.count()).toBeLessThan(total);
});

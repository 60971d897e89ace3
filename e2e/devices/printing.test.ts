import { CAST } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';
import { navigateInApp } from '../support/navigation';

test('printing the agenda prints the whole day, without toolbar and menu', async ({ page, visit }) => {
  await visit('/large/modules/2/agenda/list', { as: CAST.maya });
  const cards = page.locator('pv-agenda-card');
  await cards.first().waitFor();
  const total = Number(await cards.first().getAttribute('aria-setsize'));
  expect(await cards.count()).toBeLessThan(total);

  await page.emulateMedia({ media: 'print' });
  await page.evaluate(() => dispatchEvent(new Event('beforeprint')));
  await expect(cards).toHaveCount(total);
  await expect(page.getByRole('button', { name: 'Chat', exact: true })).toBeHidden();
  // The document must be tall enough to show all cards. On paper, a scrolling box would cut off the last cards.
  const bottom = await cards.last().evaluate((card) => card.getBoundingClientRect().bottom + scrollY);
  expect(await page.evaluate(() => document.documentElement.scrollHeight)).toBeGreaterThanOrEqual(Math.floor(bottom));

  await page.evaluate(() => dispatchEvent(new Event('afterprint')));
  await expect.poll(() => cards.count()).toBeLessThan(total);
});

test('maps, iframes and tweets are printed in full, and a calendar is printed as a list', async ({ page, visit }) => {
  await visit('/demo/map/1', { as: CAST.maya });
  const plan = page.getByAltText('Harbour Exchange');
  await expect(plan).toBeVisible();
  await page.evaluate(() => dispatchEvent(new Event('beforeprint')));
  await page.emulateMedia({ media: 'print' });
  // The whole floor plan must fit on the paper, which is narrower than the window.
  await page.setViewportSize({ width: 700, height: 900 });
  await expect(plan).toBeInViewport({ ratio: 1 });
  await page.evaluate(() => dispatchEvent(new Event('afterprint')));

  for (const [path, content] of [
    ['modules/20/iframe', page.locator('main iframe')],
    ['modules/19/social-media/twitter', page.locator('pv-tweet-list').getByRole('listitem').last()],
  ] as const) {
    await navigateInApp(page, `/demo/${path}`);
    await expect(content).toBeVisible();
    const bottom = await content.evaluate((box) => box.getBoundingClientRect().bottom + scrollY);
    expect(bottom).toBeGreaterThan(700);
    expect(await page.evaluate(() => document.documentElement.scrollHeight)).toBeGreaterThanOrEqual(Math.floor(bottom));
  }

  await page.emulateMedia({ media: 'screen' });
  await page.setViewportSize({ width: 1440, height: 900 });
  await navigateInApp(page, '/demo/user/personal-agenda');
  await expect(page.locator('pv-calendar')).toBeVisible();
  await page.emulateMedia({ media: 'print' });
  await expect(page.locator('pv-agenda-card').first()).toBeVisible();
  await expect(page.locator('pv-calendar')).toBeHidden();
  await expect(button(page, 'Download My Schedule')).toBeHidden();
});

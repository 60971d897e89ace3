import type { Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

test.use({ forcedColors: 'active' });

/** Returns an element's background from a screenshot, because the computed style doesn't show forced colours. */
async function drawnBackgroundOf(element: Locator): Promise<string> {
  const screenshot = (await element.screenshot()).toString('base64');
  return element.page().evaluate(async (data) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d');
    canvas?.drawImage(image, 0, 0);
    return String(canvas?.getImageData(image.width / 4, 4, 1, 1).data);
  }, screenshot);
}

const PAGES: Record<string, (page: Page) => [selected: Locator, other: Locator][]> = {
  'modules/2/agenda/list': (page) => [
    [button(page, 'Schedule'), button(page, 'My Schedule')],
    [button(page, 'View List'), button(page, 'View Calendar')],
  ],
  'user/alerts': (page) => [[button(page, 'Inbox'), button(page, 'Archived')]],
};

test('with the system’s forced colours, selected buttons, switches and radio buttons still look selected', async ({
  page,
  visit,
}) => {
  for (const [path, pairs] of Object.entries(PAGES)) {
    await visit(`/demo/${path}`, { as: CAST.maya });
    for (const [selected, other] of pairs(page)) {
      await expect(selected).toHaveAttribute('aria-pressed', 'true');
      expect(await drawnBackgroundOf(selected), path).not.toBe(await drawnBackgroundOf(other));
    }
  }

  await visit('/demo/user/meetings?initialTab=availability', { as: CAST.maya });
  const toggle = page.locator('ion-toggle');
  const track = () => drawnBackgroundOf(toggle.locator('.toggle-icon'));
  const on = await track();
  expect(on).not.toBe(await drawnBackgroundOf(page.locator('pv-meeting-availability-tab')));
  await toggle.click();
  await expect.poll(track).not.toBe(on);

  await button(page, 'Profile').click();
  await button(page, 'Change Language').click();
  const radioIconOf = (name: string) => page.getByRole('radio', { name }).locator('.alert-radio-icon').screenshot();
  expect((await radioIconOf('English')).equals(await radioIconOf('Français'))).toBe(false);
});

import type { Locator, Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

test.use({ forcedColors: 'active' });

/** The colour beside an element's content, as it is drawn: its computed style still has the event's. */
async function groundOf(element: Locator): Promise<string> {
  const picture = (await element.screenshot()).toString('base64');
  return element.page().evaluate(async (data) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d');
    canvas?.drawImage(image, 0, 0);
    return String(canvas?.getImageData(image.width / 4, 4, 1, 1).data);
  }, picture);
}

const PAGES: Record<string, (page: Page) => [chosen: Locator, other: Locator][]> = {
  'modules/2/agenda/list': (page) => [
    [button(page, 'Schedule'), button(page, 'My Schedule')],
    [button(page, 'View List'), button(page, 'View Calendar')],
  ],
  'user/alerts': (page) => [[button(page, 'Inbox'), button(page, 'Archived')]],
};

test('where the system sets the colours, what is chosen can still be told', async ({ page, visit }) => {
  for (const [path, pairs] of Object.entries(PAGES)) {
    await visit(`/demo/${path}`, { as: CAST.maya });
    for (const [chosen, other] of pairs(page)) {
      await expect(chosen).toHaveAttribute('aria-pressed', 'true');
      expect(await groundOf(chosen), path).not.toBe(await groundOf(other));
    }
  }

  await visit('/demo/user/meetings?initialTab=availability', { as: CAST.maya });
  const toggle = page.locator('ion-toggle');
  const track = () => groundOf(toggle.locator('.toggle-icon'));
  const on = await track();
  expect(on).not.toBe(await groundOf(page.locator('pv-meeting-availability-tab')));
  await toggle.click();
  await expect.poll(track).not.toBe(on);

  await button(page, 'Profile').click();
  await button(page, 'Change Language').click();
  const circleOf = (name: string) => page.getByRole('radio', { name }).locator('.alert-radio-icon').screenshot();
  expect((await circleOf('English')).equals(await circleOf('Français'))).toBe(false);
});

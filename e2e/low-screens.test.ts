import { CHAT_IDS } from '@sandbox/features/chat/records';
import { QANDA_IDS } from '@sandbox/features/qanda/records';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, PHONE, test } from './support/journey';
import { button } from './support/locators';

const SIDEWAYS = { width: 844, height: 390 };
const ABOVE_KEYBOARD = { width: 390, height: 380 };

for (const viewport of [SIDEWAYS, ABOVE_KEYBOARD]) {
  test.describe(`at ${viewport.width} by ${viewport.height}`, () => {
    test.use({ viewport, hasTouch: true });

    test('a chat shows its last messages, and the form for a question its button', async ({ page, visit }) => {
      await visit(`/demo/chat/${CHAT_IDS.mayaAndTom}`, { as: CAST.maya });
      const messages = page.getByRole('log').getByRole('paragraph');
      for (const index of [-1, -2]) await expect(messages.nth(index)).toBeInViewport({ ratio: 1 });
      await expectAccessible(page);

      await visit(`/demo/qanda/${QANDA_IDS.streets}`);
      await page.getByRole('button', { name: 'Ask A Question' }).tap();
      await expect(page.getByRole('textbox', { name: 'Type a question' })).toBeFocused();
      await expect(button(page, 'Submit')).toBeInViewport({ ratio: 1 });
    });
  });
}

test.describe('on a phone', () => {
  test.use(PHONE);

  test('what thanks for an answer leaves the question in sight', async ({ page, visit, demo }) => {
    await visit('/demo/live-polling/1', { as: CAST.maya });
    await button(page, 'Wider pavements').tap();
    // The thanks would go by themselves, so the clock moves only until they show.
    await page.clock.pauseAt(Date.parse(demo.now(1)));
    await button(page, 'Submit').tap();
    const thanks = page.getByText('Response submitted!');
    await expect
      .poll(async () => {
        await page.clock.runFor(100);
        return thanks.isVisible();
      })
      .toBe(true);
    // A tap that a card over the question would catch.
    await page.getByRole('heading', { name: 'What would change your high street' }).tap();
    await expect(thanks).toBeVisible();
  });
});

import type { Locator } from '@playwright/test';
import { sendNotification } from '@sandbox/features/alerts/records';
import { CHAT_IDS } from '@sandbox/features/chat/records';
import { QANDA_IDS } from '@sandbox/features/qanda/records';
import { CAST } from '@sandbox/platform/cast';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { button } from '../support/locators';

const LANDSCAPE = { width: 844, height: 390 };
const ABOVE_KEYBOARD = { width: 390, height: 380 };

for (const viewport of [LANDSCAPE, ABOVE_KEYBOARD]) {
  test.describe(`at ${viewport.width} by ${viewport.height}`, () => {
    test.use({ viewport, hasTouch: true });

    test('a chat shows its last messages, and the question form its "Submit" button', async ({ page, visit }) => {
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

test.describe('on a phone in landscape', () => {
  test.use({ viewport: { width: 667, height: 375 }, hasTouch: true });

  test('lists and chats get nearly half of the screen, and the bars above them scroll away', async ({
    page,
    visit,
    demo,
  }) => {
    settingsOf(demo).menu_settings = {
      menu_style: 'tabs',
      tab_menu_items: [1, 2, 3],
      show_tab_bar_labels: true,
      default_sidebar_collapsed: false,
    };
    const visibleHeightOf = async (content: Locator) => {
      const top = (await content.boundingBox())?.y ?? NaN;
      return ((await page.locator('pv-tabbar').boundingBox())?.y ?? NaN) - Math.max(top, 56);
    };

    await visit('/demo/user/personal-agenda', { as: CAST.maya });
    const list = page.locator('pv-personal-agenda-schedule-list');
    await expect.poll(() => visibleHeightOf(list)).toBeGreaterThan(0.45 * 375);
    await button(page, 'Download My Schedule').scrollIntoViewIfNeeded();
    await expect(page.getByRole('heading', { name: 'My Event Schedule' })).not.toBeInViewport();
    await expect(button(page, 'Download My Schedule')).toBeInViewport({ ratio: 1 });

    await visit('/demo/modules/2/agenda?activeView=calendar&filters=2');
    await expect(button(page, 'Clear')).toBeVisible();
    await expect.poll(() => visibleHeightOf(page.locator('pv-calendar'))).toBeGreaterThan(0.45 * 375);
    await button(page, 'Clear').tap();
    await button(page, 'View List').tap();
    await expect(page.locator('pv-agenda-card').filter({ hasText: 'On Now' }).first()).toBeInViewport();
    await expect(button(page, 'Filter')).not.toBeInViewport();

    await visit('/demo/user/meetings?initialTab=availability');
    await button(page, '18:50 - 19:00').scrollIntoViewIfNeeded();
    await expect(page.getByText('Available all day')).not.toBeInViewport();
    await expect(button(page, 'Confirm selection')).toBeInViewport({ ratio: 1 });

    await visit(`/demo/chat/${CHAT_IDS.mayaAndTom}`);
    const conversation = page.locator('pv-auto-scroll-bottom');
    await expect.poll(async () => (await conversation.boundingBox())?.height).toBeGreaterThan(0.45 * 375);
    await page.getByRole('textbox', { name: 'Message' }).tap();
    await page.setViewportSize({ width: 667, height: 220 });
    await expect.poll(async () => (await conversation.boundingBox())?.height).toBeGreaterThan(0.45 * 220);
  });

  test('the agenda’s search field stays visible while the results change', async ({ page, visit }) => {
    await visit('/demo/modules/2/agenda');
    await button(page, 'Search').tap();
    const field = page.getByRole('searchbox');
    await field.fill('the');
    await expect(page.getByRole('heading', { name: /10 June 2026 has/ })).toBeAttached();
    await expect(field).toBeInViewport({ ratio: 1 });
    await field.clear();
    await expect(page.getByRole('heading', { name: 'Wednesday, 10 June 2026', exact: true })).toBeAttached();
    await expect(field).toBeInViewport({ ratio: 1 });
  });

  test('a person’s page shows their description without scrolling', async ({ page, visit }) => {
    await visit(`/demo/people/${CAST.tom.id}`, { as: CAST.maya });
    await expect(page.getByText('Tom is Transport Planner')).toBeInViewport({ ratio: 1 });
  });
});

test.describe('in a small window at 400 % zoom', () => {
  test.use({ viewport: { width: 320, height: 256 } });

  test('the bars above lists scroll away, and none of these bars’ buttons is cut off', async ({ page, visit }) => {
    await visit('/demo/modules/2/agenda/list', { as: CAST.maya });
    await expect(page.locator('pv-agenda-card').filter({ hasText: 'On Now' }).first()).toBeInViewport();
    await expect(button(page, 'Filter')).not.toBeInViewport();
    await visit('/demo/user/meetings');
    await expect(button(page, 'My Availability')).toBeInViewport({ ratio: 1 });
    await visit('/demo/user/alerts');
    await expect(button(page, 'Archive all')).toBeInViewport({ ratio: 1 });
    await visit('/demo/modules/10/gamification');
    await expect(button(page, 'Info')).toBeInViewport({ ratio: 1 });
  });
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the confirmation after a poll’s answer doesn’t cover the question', async ({ page, visit, demo }) => {
    await visit('/demo/live-polling/1', { as: CAST.maya });
    await button(page, 'Wider pavements').tap();
    // Pause the clock, because the confirmation closes automatically. Then move the clock on only until the
    // confirmation appears.
    await page.clock.pauseAt(Date.parse(demo.inMinutes(1)));
    await button(page, 'Submit').tap();
    const confirmation = page.getByText('Response submitted!');
    await expect
      .poll(async () => {
        await page.clock.runFor(100);
        return confirmation.isVisible();
      })
      .toBe(true);
    // If the confirmation covered the question, this tap would fail.
    await page.getByRole('heading', { name: 'What would change your high street' }).tap();
    await expect(confirmation).toBeVisible();
  });
});

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 360, height: 640 }, hasTouch: true });

  test('a notification doesn’t cover the "Submit" button of a survey question with many answers', async ({
    page,
    visit,
    demo,
  }) => {
    sendNotification(demo, CAST.tom, { title: 'Badge ready', text: 'Fetch it.', deeplink: '/demo/user/badge' });
    await visit('/demo/modules/9/survey', { as: CAST.tom });
    await button(page, 'How is your summit going?').tap();
    await button(page, '5 Stars').tap();
    await button(page, 'Submit').tap();
    await button(page, 'Open data').tap();
    await button(page, 'Clean energy').tap();
    await expect(page.getByText('You have 1 unread alert')).toBeVisible();
    await button(page, 'Submit').tap();
    await expect(page.getByText('3 of 5')).toBeVisible();
  });
});

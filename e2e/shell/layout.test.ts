import arabic from '@assets/i18n/ar.json' with { type: 'json' };
import type { Locator, Page } from '@playwright/test';
import { sendNotification } from '@sandbox/features/alerts/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { settingsOf } from '@sandbox/platform/settings';
import { fastForwardUntil } from '../support/clock';
import { feedPost, FEED_PATH } from '../support/feed-steps';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { navigateInApp, waitForHomePage } from '../support/navigation';
import { tryAgain } from '../support/try-again';

const mainMenu = (page: Page) => page.getByRole('navigation', { name: 'Main Navigation' });
const userMenu = (page: Page) => page.getByRole('navigation', { name: 'Profile navigation' });
const HOME = /\/modules\/1\/html$/;
const PORTAL = /\/modules\/22\/portal\/list$/;

test('the menu opens modules, marks the open module, and shows the organiser’s changes live', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo?from=poster');
  await expect(page).toHaveURL(HOME);
  // Wait until the app has added the page to its history, 300 ms after the last navigation.
  await expect(page.getByRole('main')).toBeFocused();
  await page.clock.runFor(300);

  const moreEvents = mainMenu(page).getByRole('link', { name: 'More Events' });
  await moreEvents.click();
  await expect(page).toHaveURL(PORTAL);
  await expect(moreEvents).toHaveAttribute('aria-current', 'page');
  await expect(page.getByRole('main')).toBeFocused();
  await expect(page).toHaveTitle('More Events | Horizon Cities Summit');
  await expect(button(page, 'Navigation Back')).toBeHidden();

  await waitForSubscribers(demo);
  findByIdOr404(modulesOf(demo), MODULE_IDS.agenda).name = 'Programme';
  findByIdOr404(modulesOf(demo), MODULE_IDS.portal).is_visible = false;
  demo.publish('module.update');
  await fastForwardUntil(page, (expectNow) =>
    expectNow(mainMenu(page).getByRole('link', { name: 'Programme' })).toBeVisible(),
  );
  await expect(moreEvents).toBeHidden();

  // The tap on the menu has added only one history entry, so one step back leads to the home page.
  await page.goBack();
  await expect(page).toHaveURL(HOME);
});

test('the menu next to the page scrolls to the open page’s entry, unless the pointer is over the menu', async ({
  page,
  visit,
}) => {
  await page.setViewportSize({ width: 1440, height: 600 });
  await visit('/demo/modules/1/html');
  const entry = (name: string) => mainMenu(page).getByRole('link', { name });
  await expect(entry('Welcome')).toBeInViewport();
  await expect(entry('Social Media')).not.toBeInViewport();
  await navigateInApp(page, '/demo/modules/19/social-media');
  await expect(entry('Social Media')).toBeInViewport({ ratio: 1 });

  await entry('Social Media').hover();
  await navigateInApp(page, '/demo/modules/1/html');
  await expect(entry('Welcome')).toHaveAttribute('aria-current', 'page');
  await expect(entry('Social Media')).toBeInViewport({ ratio: 1 });
});

test('the whole icon font loads only if the organiser selects an icon that the app doesn’t use', async ({
  page,
  visit,
  demo,
}) => {
  const wholeFonts: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/media/material-icons-')) wholeFonts.push(request.url());
  });
  for (const module of modulesOf(demo)) module.icon_text = 'map';
  await visit('/demo/modules/22/portal/list');
  await waitForSubscribers(demo);
  await expectAccessible(page);
  expect(wholeFonts).toEqual([]);

  findByIdOr404(modulesOf(demo), MODULE_IDS.agenda).icon_text = 'rocket_launch';
  demo.publish('module.update');
  await fastForwardUntil(page, (expectNow) => expectNow.poll(() => wholeFonts.length).toBe(1));
});

test('the Back buttons of the toolbar and the browser open the previous page, and a reload keeps the page', async ({
  page,
  visit,
}) => {
  await visit('/portal/modules/22/portal/list');
  await button(page, 'Open Streets Festival').waitFor();
  await page.clock.runFor(300);
  await button(page, 'Open Streets Festival').click();
  await expect(page).toHaveTitle('Open Streets Festival | Horizon Events');
  const infoPage = page.url();

  await button(page, 'Navigation Back').click();
  await expect(page).toHaveURL(PORTAL);
  await expect(page.getByRole('listitem').filter({ hasText: 'Open Streets Festival' })).toBeFocused();
  await expect(button(page, 'Navigation Back')).toBeHidden();

  await page.goBack();
  await expect(page).toHaveURL(infoPage);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'What to expect' })).toBeVisible();
  await expect(page.getByRole('main')).toHaveCount(1);
  await expect(page).toHaveURL(infoPage);
});

test('the Back button closes a popover, keeps a dialog with unsent text, and otherwise opens the previous page', async ({
  page,
  visit,
}) => {
  await visit('/demo', { as: CAST.maya });
  await mainMenu(page).getByRole('link', { name: 'Activity Feed' }).click();
  await feedPost(page, 'Standing room').getByRole('button', { name: 'Open actions for this post' }).click();
  await expect(page.locator('ion-popover')).toBeVisible();
  await page.goBack();
  await expect(page.locator('ion-popover')).toHaveCount(0);

  // The dialog for a new post ignores the Back button and taps outside the dialog, so that the text isn't lost.
  await button(page, "What's on your mind?").click();
  const post = page.getByRole('textbox', { name: "What's on your mind?" });
  await post.fill('Half a thought');
  await page.goBack();
  await expect(page).toHaveURL(FEED_PATH);
  await expect(post).toHaveText('Half a thought');
  await button(page, 'Cancel').click();
  await expect(post).toHaveCount(0);

  await expect(page).toHaveURL(FEED_PATH);
  await page.goBack();
  await expect(page).toHaveURL(HOME);
});

test('only the event’s own URL redirects to the home page, and the menu’s banner opens the home page', async ({
  page,
  visit,
}) => {
  await visit('/demo/no-such-page/demo');
  await expect(mainMenu(page).getByRole('link', { name: 'More Events' })).toBeVisible();
  await expect(page).toHaveURL('/demo/no-such-page/demo');

  await button(page, 'App Banner').click();
  await expect(page).toHaveURL(HOME);
});

test('the menu can be collapsed only on a wide screen', async ({ page, visit, demo }) => {
  Object.assign(settingsOf(demo).menu_settings ?? {}, { default_sidebar_collapsed: true });
  await visit('/demo');
  // Wait until the home page has taken the focus. Otherwise, it could take the focus from the button below.
  await expect(page).toHaveURL(HOME);
  await expect(page.getByRole('main')).toBeFocused();
  await expect(button(page, 'Expand')).toBeVisible();
  await expect(mainMenu(page)).toHaveCSS('width', '64px');
  await expectAccessible(page);

  await button(page, 'Expand').click();
  await expect(button(page, 'Collapse Menu')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(button(page, 'Expand')).toBeFocused();

  await page.setViewportSize({ width: 1199, height: 800 });
  await expect(button(page, 'Navigation Menu')).toBeVisible();
  // The style sheet shows the button immediately, but the app reacts to the new width later. Wait for the app.
  await expect(page.locator('#split-pane')).not.toContainClass('collapsed');
  await page.setViewportSize({ width: 1200, height: 800 });
  await expect(mainMenu(page)).toHaveCSS('width', '320px');
  await expect(button(page, 'Navigation Menu')).toBeHidden();
});

test('an event with only one module has no menu', async ({ page, visit, demo }) => {
  modulesOf(demo).splice(1);
  await visit('/demo/install');
  await button(page, 'Navigation Home').click();
  await expect(page).toHaveURL(HOME);
  await expect(mainMenu(page)).toBeHidden();
});

test('a menu that failed to load appears after "Try again", or when the user opens a page', async ({
  page,
  visit,
  sandbox,
}) => {
  const documents = mainMenu(page).getByRole('link', { name: 'Documents' });
  const retryButton = button(mainMenu(page), 'Try again');
  let endFault = sandbox.traffic.fail(/\/modules\/$/);
  await visit('/demo');
  await expect(retryButton).toBeVisible();
  endFault();
  await tryAgain(mainMenu(page));
  await expect(documents).toBeVisible();

  endFault = sandbox.traffic.fail(/\/modules\/$/);
  await page.reload();
  await expect(retryButton).toBeVisible();
  // Don't move this slow check before the first tap on "Try again" above, because the app may refetch the menu
  // automatically during the check.
  await expectAccessible(page);
  endFault();
  await page.getByRole('main').getByRole('button', { name: 'Take it with you' }).click();
  await expect(documents).toHaveAttribute('aria-current', 'page');
});

test('a private event shows and fetches no menu, toolbar or global banner before the login', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/private');
  await expect(page).toHaveURL('/private/login');
  await expect(page.getByRole('main')).toBeVisible();
  await expect(page.getByRole('banner')).toBeHidden();
  await expect(mainMenu(page)).toBeHidden();
  expect(sandbox.traffic.requests(/\/(modules|global-banner)\//)).toEqual([]);
});

test('the profile menu changes the language and logs the user out', async ({ page, visit }) => {
  await visit('/demo', { as: CAST.maya });
  await button(page, 'Profile').click();
  await expect(userMenu(page).getByRole('heading', { name: /^You are logged in as Maya/ })).toBeVisible();
  await button(page, 'Change Language').click();
  await expect(page.getByRole('radio', { name: 'English' })).toBeChecked();
  await page.getByRole('radio', { name: 'العربية' }).click();
  await Promise.all([page.waitForEvent('load'), button(page, 'Select').click()]);
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(page.locator('#app-content')).toContainClass('translate-ar');

  await page.getByRole('banner').getByRole('button').last().click();
  const menu = page.getByRole('navigation', { name: arabic.SIDEBAR_RIGHT_LABEL });
  await menu.getByRole('button', { name: arabic.APP_SIDEBAR_RIGHT_LOGOUT }).click();
  await expect(page).toHaveURL('/demo/login');
  await expect(page.locator('#alerts-button')).toBeHidden();
});

test('the toolbar shows an icon while the device is offline', async ({ page, visit, context, demo }) => {
  await visit('/demo');
  await waitForSubscribers(demo);
  const indicator = page.getByRole('img', { name: 'You are currently offline' });
  await page.waitForLoadState('networkidle');

  await context.setOffline(true);
  await expect(page.getByText('Some areas of the app may not work').first()).toBeVisible();
  await expect(indicator).toBeVisible();

  await context.setOffline(false);
  await expect(page.getByText('Back online').first()).toBeVisible();
  await expect(indicator).toBeHidden();
});

test('"Install to device" opens the browser’s own prompt, and is disabled afterwards', async ({ page, visit }) => {
  await visit('/demo/install');
  await expect(button(page, 'Install to device')).toBeDisabled();
  await expectAccessible(page);
  await page.evaluate(() => {
    const prompt = () => Promise.resolve(dispatchEvent(new Event('appinstalled')));
    dispatchEvent(Object.assign(new Event('beforeinstallprompt'), { prompt }));
  });
  await expect(button(page, 'Install to device')).toBeEnabled();

  await button(page, 'Log In').click();
  await button(page, 'Install App').click();
  await expect(button(page, 'Install to device')).toBeDisabled();
  await button(page, 'Continue to web app').click();
  await expect(page).toHaveURL(HOME);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the open menu keeps the focus, and Escape, a link or the Back button closes the menu', async ({
    page,
    visit,
  }) => {
    await visit('/demo');
    await expect(page).toHaveURL(HOME);
    await button(page, 'Navigation Menu').click();
    await expect(mainMenu(page)).toBeFocused();
    await expectAccessible(page);
    await mainMenu(page).getByRole('link').last().focus();
    await page.keyboard.press('Tab');
    await expect(mainMenu(page).and(page.locator(':focus-within'))).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(button(page, 'Navigation Menu')).toBeFocused();

    await button(page, 'Navigation Menu').click();
    await page.getByRole('link', { name: 'More Events' }).click();
    await expect(page).toHaveURL(PORTAL);
    await expect(mainMenu(page)).toBeHidden();
    await expect(page.getByRole('main')).toBeFocused();

    await button(page, 'Navigation Menu').click();
    await expect(mainMenu(page)).toBeFocused();
    await page.goBack();
    await expect(mainMenu(page)).toBeHidden();
    await expect(page).toHaveURL(PORTAL);
  });

  test('a page opened from the menu takes the focus, even if the first page of the visit didn’t', async ({
    page,
    visit,
  }) => {
    await visit('/demo/user/meetings', { as: CAST.maya });
    await button(page, 'Navigation Menu').click();
    await expect(mainMenu(page)).toBeFocused();
    await page.getByRole('link', { name: 'More Events' }).click();
    await expect(page).toHaveURL(PORTAL);
    await expect(mainMenu(page)).toBeHidden();
    await expect(page.getByRole('main')).toBeFocused();
  });

  test('the toolbar names a page without a heading, and the menu opens at that page’s entry', async ({
    page,
    visit,
  }) => {
    const name = page.getByRole('banner').getByRole('heading');
    const event = page.getByRole('banner').getByText('Horizon Cities Summit');
    await visit('/demo/modules/22/portal/list', { as: CAST.maya });
    await expect(name).toHaveText('More Events');
    await expect(event).toBeHidden();
    await page.setViewportSize({ width: 320, height: 568 });
    const clippedHeight = () => name.locator('bdi').evaluate((box) => box.scrollHeight - box.clientHeight);
    await expect.poll(clippedHeight).toBeLessThanOrEqual(1);
    await page.setViewportSize(PHONE.viewport);
    await button(page, 'Navigation Menu').tap();
    const entry = mainMenu(page).getByRole('link', { name: 'More Events' });
    await expect(entry).toBeInViewport();

    await entry.tap();
    await page.locator('ion-menu.show-menu').waitFor({ state: 'detached' });
    await button(page, 'Chat').tap();
    await expect(name).toHaveText('Chats');
    await button(page, 'Navigation Menu').tap();
    await expect(mainMenu(page).getByRole('link', { name: 'Welcome' })).toBeInViewport();
    await mainMenu(page).getByRole('link', { name: 'Welcome' }).tap();
    await expect(event).toBeVisible();
    await expect(name).toBeHidden();

    await page.goto('/demo/people/2');
    await expect(page.getByRole('heading', { name: 'Tom Lindqvist' })).toHaveCount(1);
    await expect(event).toBeVisible();
  });

  test('the toolbar keeps the event’s name while a page’s own heading is loading', async ({ page, visit, sandbox }) => {
    await visit('/demo', { as: CAST.maya });
    await waitForHomePage(page);
    sandbox.traffic.hold('GET /api/apps/demo/');
    for (const path of ['user/badge', 'user/personal-agenda', 'user/profile', 'modules/12/videolibrary/display']) {
      await navigateInApp(page, `/demo/${path}`);
      await expect(page).toHaveURL(`/demo/${path}`);
      await expect(page.getByRole('main').getByRole('progressbar').first()).toBeVisible();
      await expect(page.getByRole('banner').getByText('Horizon Cities Summit')).toBeVisible();
    }
  });

  test('a tap on a notification opens its page, and closes any open menu, popover or dialog', async ({
    page,
    visit,
    demo,
  }) => {
    await visit('/demo/user/account', { as: CAST.maya });
    await waitForSubscribers(demo, { person: CAST.maya });
    const tapCard = async (title: string, deeplink: string) => {
      sendNotification(demo, CAST.maya, { title, text: 'Tap to see it.', deeplink });
      await button(page, `${title} Tap to see it.`).tap();
      await expect(page).toHaveURL(deeplink);
    };

    await button(page, 'Navigation Menu').tap();
    await expect(mainMenu(page)).toBeFocused();
    await tapCard('New posts', FEED_PATH);
    await expect(mainMenu(page)).toBeHidden();

    await feedPost(page, 'Standing room').getByRole('button', { name: 'Open actions for this post' }).tap();
    await expect(page.locator('ion-popover')).toBeVisible();
    await tapCard('Your profile', '/demo/user/profile');
    await expect(page.locator('ion-popover')).toHaveCount(0);

    // This notification links to the page that is already open.
    await button(page, 'Profile').tap();
    await expect(userMenu(page)).toBeFocused();
    await tapCard('Your profile again', '/demo/user/profile');
    await expect(userMenu(page)).toBeHidden();

    await page.goBack();
    await button(page, "What's on your mind?").tap();
    await page.getByRole('textbox', { name: "What's on your mind?" }).fill('Half a thought');
    const sender = { first_name: 'Tom', last_name: 'Lindqvist' };
    demo.publishTo(CAST.maya, 'invite_sent', { event_type: 'invite_sent', sender, receiver: null });
    await page.getByRole('button', { name: /^New Meeting Request/ }).tap();
    await expect(page).toHaveURL(/user\/meetings/);
    await expect(page.locator('ion-modal')).toHaveCount(0);
  });

  test('up to 768 px, the tab bar replaces the menu', async ({ page, visit }) => {
    await visit('/tabs/install');
    await expect(mainMenu(page).getByRole('link')).toHaveCount(4);
    await expect(button(page, 'Navigation Menu')).toBeHidden();

    const sheet = page.locator('pv-tabbar-more');
    await button(page, 'More').click();
    await expect(sheet.getByRole('link')).toHaveCount(7);
    await expectAccessible(page);
    await sheet.getByRole('link').first().click();
    await expect(page).toHaveURL(HOME);
    await expect(sheet).toBeHidden();
    await expect(mainMenu(page).getByRole('link').first()).toHaveAttribute('aria-current', 'page');

    await page.setViewportSize({ width: 769, height: 800 });
    await expect(button(page, 'Navigation Menu')).toBeVisible();
    await expect(button(page, 'More')).toBeHidden();

    await page.setViewportSize({ width: 768, height: 800 });
    await button(page, 'More').click();
    await button(page, 'Terms & Conditions').click();
    await expect(page.getByRole('dialog', { name: 'How We Process Your Data' })).toBeVisible();
    await expect(sheet).toBeHidden();
  });

  for (const event of ['demo', 'tabs']) {
    test(`the menu of "${event}" offers "Try again" if it fails to load`, async ({ page, visit, sandbox }) => {
      const endFault = sandbox.traffic.fail(/\/modules\/$/);
      await visit(`/${event}`);
      if (event === 'demo') await button(page, 'Navigation Menu').click();
      await expect(button(mainMenu(page), 'Try again')).toBeVisible();
      endFault();
      await tryAgain(mainMenu(page));
      await expect(mainMenu(page).getByRole('link', { name: 'Agenda' })).toBeVisible();
    });
  }

  test('the notch and the home indicator cover no part of pages and dialogs', async ({ page, visit }) => {
    await visit('/demo/modules/2/agenda/list');
    const download = button(page, 'Download Full Agenda');
    await download.waitFor();
    const insets = ['bottom: 34px', 'left: 47px', 'right: 47px'].map((inset) => `--safe-area-inset-${inset};`);
    await page.addStyleTag({ content: `html { ${insets.join(' ')} }` });
    const edges = (control: Locator) =>
      control.evaluate((element) => element.getBoundingClientRect().toJSON() as DOMRect);
    expect((await edges(download)).bottom).toBeLessThanOrEqual(844 - 34);

    await page.setViewportSize({ width: 844, height: 390 });
    await expect.poll(async () => (await edges(download)).bottom).toBeLessThanOrEqual(390 - 34);
    expect((await edges(download)).left).toBeGreaterThanOrEqual(47);

    await button(page, 'Filter').click();
    await expect.poll(async () => (await edges(page.getByRole('checkbox').first())).left).toBeGreaterThanOrEqual(47);
  });

  test.describe('in Safari', () => {
    test.use({ userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Version/18.0 Mobile Safari/604.1' });

    test('"Install App" explains how to add the app to the home screen', async ({ page, visit }) => {
      await visit('/demo');
      await expect(page).toHaveURL(HOME);
      await button(page, 'Log In').click();
      await button(page, 'Install App').click();
      await expect(page.getByText("below then 'Add to Home Screen'")).toBeVisible();
      await expect(button(page, 'Install to device')).toBeHidden();
      await expect(userMenu(page)).toBeHidden();
    });
  });
});

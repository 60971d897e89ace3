import type { Locator, Page } from '@playwright/test';
import { CHAT_IDS, chatsOf, sendChatMessage } from '@sandbox/features/chat/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { personById } from '@sandbox/platform/people';
import { openCdpSession } from '../support/chromium-tools';
import { hideTabBriefly, suspendUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { logIn, logOut } from '../support/login-steps';
import { navigateInApp, openViaEmptyPage, waitForHomePage } from '../support/navigation';
import { recordSounds } from '../support/sounds';

const { maya, tom, priya } = CAST;
const WITH_TOM = `/demo/chat/${CHAT_IDS.mayaAndTom}`;
const SENDING = /POST .*\/messages\//;

const textArea = (scope: Page | Locator) => scope.getByRole('textbox', { name: 'Message' });
const bubbles = (scope: Page | Locator) => scope.locator('pv-auto-scroll-bottom').getByRole('paragraph');
const popupOf = (page: Page) => page.getByRole('dialog', { name: 'Messages' });

async function typeAndSend(scope: Page | Locator, text: string) {
  await textArea(scope).fill(text);
  await textArea(scope).press('Enter');
}

test('two users chat in the popup, with sound, badge, title and read state', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  chatsOf(demo).length = 0;
  const sounds = await recordSounds(page);
  await visit('/demo/user/account', { as: maya });
  const toms = await visitInSecondBrowser(`/demo/people/${maya.id}`, { as: tom });
  await waitForSubscribers(demo, { person: maya });
  await waitForSubscribers(demo, { person: tom });

  await button(toms.getByRole('main'), 'Chat').click();
  await expect(textArea(popupOf(toms))).toBeFocused();
  await typeAndSend(popupOf(toms), 'Hello <b>Maya</b>');
  await expect(page.getByRole('alert', { name: 'New Chats' })).toHaveText('1');
  // The number in the page's title includes both the unread chat and the notification about the message.
  await expect(page).toHaveTitle(/^\(2\)/);

  await button(page, 'Chat').click();
  await expectAccessible(page);
  await popupOf(page)
    .getByRole('button', { name: /Tom Lindqvist.*Unread/ })
    .click();
  await expect(bubbles(page)).toHaveText(['Hello <b>Maya</b>']);
  await expect(page.getByRole('alert', { name: 'New Chats' })).toBeHidden();
  expect(sounds).not.toContain('play incoming-chat');

  await typeAndSend(popupOf(page), 'Hi Tom');
  await expect(bubbles(toms)).toHaveText(['Hello <b>Maya</b>', 'Hi Tom']);
  await expect.poll(() => sounds).toContain('play incoming-chat');
  await expect.poll(() => chatsOf(demo)[0]?.messages.at(-1)?.read_by).toEqual([maya.id, tom.id]);

  const [callWindow] = await Promise.all([toms.waitForEvent('popup'), button(toms, 'Start a video call').click()]);
  await expect(callWindow).toHaveURL(/outside\/call/);
  await button(page, 'Decline').click();
  await expect(toms.getByText('Maya is unavailable to take the call')).toBeVisible();
});

test('the popup and the page show separate chats with separate drafts, and a logout closes the popup', async ({
  page,
  visit,
}) => {
  await visit(WITH_TOM, { as: maya });
  const main = page.getByRole('main');
  const popup = popupOf(page);
  await button(page, 'Chat').click();
  await popup.getByRole('button', { name: /Priya Raman/ }).click();
  await expect(bubbles(popup)).toHaveCount(2);
  await expect(bubbles(main)).toHaveCount(6);

  await textArea(popup).fill('Half a thought');
  await button(popup, 'Close').click();
  await typeAndSend(main, 'Still here');
  await expect(bubbles(main).last()).toHaveText('Still here');
  await button(page, 'Chat').click();
  await expect(textArea(popup)).toHaveValue('Half a thought');

  await popup.getByRole('link', { name: priya.name }).click();
  await expect(page).toHaveURL(`/demo/people/${priya.id}`);
  await expect(popup).toBeVisible();
  await logOut(page);
  await expect(popup).toBeHidden();
});

test('a deleted chat closes in the popup with an error, and the page stays open', async ({ page, visit, demo }) => {
  await visit(`/demo/people/${priya.id}`, { as: maya });
  const popup = popupOf(page);
  const row = popup.getByRole('button', { name: /Tom Lindqvist/ });
  const isGone = async () => {
    await expect(page.getByText('Something went wrong')).toBeVisible();
    await expect(popup.getByRole('heading', { name: 'Messages' })).toBeVisible();
    await expect(page).toHaveURL(`/demo/people/${priya.id}`);
    await expect(page.getByRole('main').getByRole('heading', { name: priya.name })).toBeVisible();
  };
  await button(page.getByRole('banner'), 'Chat').click();
  await row.click();
  await expect(bubbles(popup)).toHaveCount(6);
  chatsOf(demo).length = 0;
  await suspendUntil(page, '2026-06-10T11:00:00+01:00');
  await isGone();
});

test('a chat with a deleted user counts as read once the user selects it', async ({ page, visit, demo }) => {
  const chat = findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndTom);
  chat.peers = [maya.id];
  chat.messages.forEach((message) => (message.read_by = []));
  await visit('/demo/user/account', { as: maya });
  const badge = page.getByRole('alert', { name: 'New Chats' });
  await expect(badge).toHaveText('1');
  await button(page, 'Chat').click();
  await popupOf(page)
    .getByRole('button', { name: /Deleted User/ })
    .click();
  await expect(badge).toBeHidden();
});

test('Enter selects the word of an input method without sending it, and Undo reverts an emoji', async ({
  page,
  visit,
}) => {
  await visit(WITH_TOM, { as: maya });
  const field = textArea(page);
  await field.focus();
  const keyboard = await openCdpSession(page);
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });

  await compose('東京');
  // Simulates Safari, whose `keydown` event doesn't report that an input method is composing text. Only the key code
  // 229 shows that the key belongs to the input method.
  await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 229 });
  await keyboard.send('Input.insertText', { text: '東京' });
  await compose('から:D');
  await expect(field).toHaveValue('東京から:D');
  await button(page, 'Send').click();
  await expect(bubbles(page).last()).toHaveText('東京から:D');
  await expect(field).toHaveValue('');

  await field.pressSequentially('Hall:Dock :)');
  await expect(field).toHaveValue('Hall:Dock 🙂');
  await field.press('Control+z');
  await expect(field).toHaveValue('Hall:Dock :)');
});

test('messages that arrive while the app is hidden stay unread until the user returns', async ({
  page,
  visit,
  demo,
}) => {
  const chat = findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndTom);
  const readers = () => chat.messages.at(-1)?.read_by;
  await visit(WITH_TOM, { as: maya });
  await expect(bubbles(page)).toHaveCount(6);
  await waitForSubscribers(demo, { person: maya });
  await hideTabBriefly(page, async () => {
    sendChatMessage(demo, chat, tom, 'Please call me, urgent');
    await expect(bubbles(page)).toHaveCount(7);
    await expect(page.getByRole('alert', { name: 'New Chats' })).toHaveText('1');
    expect(readers()).toEqual([tom.id]);
  });
  await expect.poll(readers).toEqual([tom.id, maya.id]);
});

test('a chat that is created late doesn’t replace the chat in which the user is typing', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const CREATION = 'POST /api/apps/demo/chats/?expand';
  const popup = popupOf(page);
  const toStranger = button(page.getByRole('main'), 'Chat');
  await visit('/demo/people/12', { as: maya });
  await button(page.getByRole('banner'), 'Chat').click();
  await popup.getByRole('button', { name: /Priya Raman/ }).click();
  await expect(bubbles(popup)).toHaveCount(2);
  const release = sandbox.traffic.hold(CREATION);
  await toStranger.click();
  await expect.poll(() => sandbox.traffic.requests(CREATION)).toHaveLength(1);
  await textArea(popup).pressSequentially('For you ');
  release();
  await expect.poll(() => sandbox.traffic.requests(CREATION)[0]?.status).toBeDefined();
  await page.keyboard.type('alone');
  await page.keyboard.press('Enter');
  await expect(bubbles(popup).last()).toHaveText('For you alone');
  await expect
    .poll(() => findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndPriya).messages.at(-1)?.text)
    .toBe('For you alone');

  await textArea(popup).focus();
  await toStranger.click();
  await expect(bubbles(popup)).toHaveCount(0);
  await expect(textArea(popup)).toBeFocused();

  await navigateInApp(page, '/demo/people/13');
  const releaseNext = sandbox.traffic.hold(CREATION);
  await toStranger.click();
  await expect.poll(() => sandbox.traffic.requests(CREATION)).toHaveLength(2);
  await navigateInApp(page, '/demo/modules/20/iframe');
  const embedded = page.locator('iframe');
  await embedded.focus();
  releaseNext();
  await expect.poll(() => sandbox.traffic.requests(CREATION)[1]?.status).toBeDefined();
  await page.clock.runFor(1000);
  await expect(embedded).toBeFocused();
});

test('a failed message returns to the field, even if an earlier message has the same text', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const { messages } = findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndPriya);
  const [said] = messages.filter(({ sender }) => sender === maya.id);
  Object.assign(said ?? {}, { text: 'On my way' });
  const popup = popupOf(page);
  await visit('/demo/user/account', { as: maya });
  await button(page.getByRole('banner'), 'Chat').click();
  const history = sandbox.traffic.hold(`GET /api/apps/demo/chats/${CHAT_IDS.mayaAndPriya}/`);
  sandbox.traffic.fail(SENDING, { status: 504 });
  await popup.getByRole('button', { name: /Priya Raman/ }).click();
  await expect(popup.getByRole('link', { name: priya.name })).toBeVisible();
  await typeAndSend(popup, 'On my way');
  await expect.poll(() => sandbox.traffic.requests(SENDING)[0]?.status).toBe(504);
  history();
  await expect(bubbles(popup)).toHaveCount(2);
  await expect(textArea(popup)).toHaveValue('On my way');
});

test('a popup whose code loads late doesn’t take the focus from a field', async ({ page, visit }) => {
  await visit('/demo/modules/6/feed', { as: maya });
  const comment = page.getByRole('article').first().getByRole('textbox');
  await expect(comment).toBeVisible();
  const codeRequested = Promise.withResolvers<undefined>();
  const codeReleased = Promise.withResolvers<undefined>();
  await page.route('**/chunk-*.js', async (route) => {
    codeRequested.resolve(undefined);
    await codeReleased.promise;
    await route.continue();
  });
  await button(page.getByRole('banner'), 'Chat').click();
  await codeRequested.promise;
  await comment.pressSequentially('For ');
  codeReleased.resolve(undefined);
  await expect(popupOf(page).getByRole('button', { name: /Tom Lindqvist/ })).toBeVisible();
  await page.keyboard.type('everybody');
  await expect(comment).toHaveValue('For everybody');
});

test('notifications and the badge announce new messages, except those in the open chat', async ({
  page,
  visit,
  demo,
}) => {
  const popup = popupOf(page);
  const opener = button(page.getByRole('banner'), 'Chat');
  const namesake = personById(demo, 29);
  Object.assign(namesake, { first_name: 'Tom', last_name: 'Lindqvist-Berg' });
  await visit('/demo/user/account', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await opener.click();
  await popup.getByRole('button', { name: /Tom Lindqvist(?!-)/ }).click();
  await expect(bubbles(popup)).toHaveCount(6);
  for (const text of ['Hello', 'Are you there?'])
    sendChatMessage(demo, findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndTom), tom, text);
  sendChatMessage(demo, findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndPriya), priya, 'Is Tom Lindqvist with you?');
  sendChatMessage(demo, findByIdOr404(chatsOf(demo), 5), namesake, 'I am the other Tom');
  await expect(bubbles(popup)).toHaveCount(8);
  await expect(page.locator('pv-notification')).toHaveText([/Priya Raman/, /Lindqvist-Berg/]);
  await expect(page.getByRole('alert', { name: 'New Alerts' })).toHaveText('2');

  await button(popup, 'Close').click();
  await opener.click();
  await popup.getByRole('button', { name: /Priya Raman.*Unread/ }).click();
  await expect(bubbles(popup).last()).toHaveText('Is Tom Lindqvist with you?');

  await button(popup, 'Close').click();
  await expect(page.getByRole('alert', { name: 'New Chats' })).toHaveText('1');
  sendChatMessage(demo, findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndPriya), priya, 'He is at the north door');
  await expect(page.getByRole('alert', { name: 'New Chats' })).toHaveText('2');
  await opener.click();
  await expect(bubbles(popup).last()).toHaveText('He is at the north door');
});

test('chats open in the popup only in windows wider than 768 px', async ({ page, visit }) => {
  await page.setViewportSize({ width: 768, height: 900 });
  await visit('/demo/user/chat', { as: maya });
  const row = page.getByRole('main').getByRole('button', { name: /Tom Lindqvist/ });
  await row.click();
  await expect(page).toHaveURL(WITH_TOM);

  await page.setViewportSize({ width: 769, height: 900 });
  await page.goBack();
  await row.click();
  await expect(bubbles(popupOf(page))).toHaveCount(6);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('twenty quick messages arrive once and in order, and failed messages return to the field', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const chat = findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndTom);
    chat.messages.splice(1);
    await visit('/demo/user/chat', { as: maya });
    await page.getByRole('searchbox').fill(' tom LINDQ ');
    await expect(page.getByRole('main').getByRole('listitem')).toHaveCount(1);
    await expectAccessible(page);
    await page.getByRole('button', { name: /Tom Lindqvist/ }).click();
    await expect(page).toHaveURL(WITH_TOM);

    const texts = Array.from({ length: 20 }, (_, index) => `Point ${index + 1}`);
    const release = sandbox.traffic.hold(SENDING);
    for (const text of texts) await typeAndSend(page, text);
    release();
    await expect(bubbles(page)).toHaveText([/Good to meet you/, ...texts]);
    await expect(bubbles(page).last()).toBeInViewport();
    await expect.poll(() => chat.messages.slice(1).map(({ text }) => text)).toEqual(texts);
    await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(0);

    const fail = sandbox.traffic.hold(SENDING);
    sandbox.traffic.fail(SENDING);
    for (const text of ['First', 'Second']) await typeAndSend(page, text);
    await textArea(page).fill('Typed since');
    fail();
    await expect(textArea(page)).toHaveValue('First\nSecond\nTyped since');
    await expect(page.getByText('Something went wrong').first()).toBeVisible();
    await page.clock.fastForward(10_000);
    await expect(page.getByText('Something went wrong')).toHaveCount(0);
  });

  test('messages stay pending until the response, and return to the field if none arrives', async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(WITH_TOM, { as: maya });
    await expect(bubbles(page)).toHaveCount(6);
    const releaseResponse = sandbox.traffic.hold(SENDING);
    const texts = ['Where are you?', 'I am at the north door'];
    for (const text of texts) await typeAndSend(page, text);
    await expect(bubbles(page)).toHaveCount(8);
    await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(2);
    await expectAccessible(page);

    await page.clock.fastForward(45_000);
    await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(2);
    await expect(textArea(page)).toHaveValue('');
    releaseResponse();
    await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(0);
    await expect(bubbles(page)).toHaveCount(8);

    const releaseLate = sandbox.traffic.hold(SENDING);
    await typeAndSend(page, 'On my way');
    await expect.poll(() => sandbox.traffic.requests(SENDING)).toHaveLength(3);
    await page.clock.fastForward(60_000);
    await expect(textArea(page)).toHaveValue('On my way');
    releaseLate();
    await expect(textArea(page)).toHaveValue('');
    await expect(bubbles(page)).toHaveCount(9);
    expect(sandbox.traffic.requests(SENDING)).toHaveLength(3);
  });

  test('a message that fails after the user has left shows a notification, but not to the next user', async ({
    page,
    visit,
    sandbox,
  }) => {
    const card = page.locator('pv-notification');
    const failAfterLeaving = async (...texts: string[]) => {
      const fail = sandbox.traffic.hold(SENDING);
      const endFault = sandbox.traffic.fail(SENDING);
      for (const text of texts) await typeAndSend(page, text);
      await openViaEmptyPage(page, 'user/chat');
      fail();
      await expect(card).toHaveText(new RegExp(`Something went wrong.*Tom Lindqvist.*${texts.join('\\n')}`));
      endFault();
    };
    await visit(WITH_TOM, { as: maya });
    await expect(bubbles(page)).toHaveCount(6);
    await failAfterLeaving('At the north door', 'Hurry');
    await page.clock.fastForward(60_000);
    await expectAccessible(page);
    await openViaEmptyPage(page, `modules/${MODULE_IDS.feed}/feed`);
    await button(page, "What's on your mind?").press('Enter');
    await expect(page.locator('ion-modal').getByRole('textbox')).toBeFocused();
    await card.getByRole('button', { name: /Tom Lindqvist/ }).click();
    await expect(page).toHaveURL(WITH_TOM);
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await expect(textArea(page)).toHaveValue('At the north door\nHurry');
    await expect(card).toHaveCount(0);

    await failAfterLeaving('At the north door');
    await logOut(page);
    await logIn(page, priya.email);
    await waitForHomePage(page);
    await expect(card).toHaveCount(0);
    await expect(page.getByText('At the north door')).toHaveCount(0);
  });

  test('a chat that is created late doesn’t open if the user has opened another page', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    chatsOf(demo).length = 0;
    const CREATION = 'POST /api/apps/demo/chats/?expand';
    const openedUrls: string[] = [];
    page.on('framenavigated', (frame) => frame.url().includes('/chat/') && openedUrls.push(frame.url()));
    const chat = button(page.getByRole('main'), 'Chat');
    await visit(`/demo/people/${tom.id}`, { as: maya });
    const release = sandbox.traffic.hold(CREATION);
    await chat.click();
    await expect.poll(() => sandbox.traffic.requests(CREATION)).toHaveLength(1);
    await navigateInApp(page, `/demo/people/${priya.id}`);
    await expect(page.getByRole('main').getByText(priya.name).first()).toBeVisible();
    release();
    await expect.poll(() => sandbox.traffic.requests(CREATION)[0]?.status).toBeDefined();

    await navigateInApp(page, `/demo/people/${tom.id}`);
    await expect(page.getByRole('main').getByText(tom.name).first()).toBeVisible();
    await chat.click();
    await expect(textArea(page)).toBeVisible();
    expect(openedUrls).toHaveLength(1);
  });
});

test('the older chat design links URLs, marks unread chats, and opens another chat by its URL', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  sandbox.config.USE_V2_CHAT = false;
  findByIdOr404(chatsOf(demo), 5).peers = [maya.id];
  await visit('/demo/user/chat', { as: maya });
  const toms = await visitInSecondBrowser(WITH_TOM, { as: tom });
  await waitForSubscribers(demo, { person: maya });
  await expect(page.getByRole('button', { name: /Priya Raman You: Of course/ })).toBeVisible();

  await expect(button(toms, 'Send')).toBeDisabled();
  await textArea(toms).fill('<img src=x> javascript:alert(1) https://example.org/a?b=1');
  await button(toms, 'Send').click();
  await page.getByRole('button', { name: /Tom Lindqvist Unread/ }).click();
  await expect(bubbles(page).last()).toHaveText('<img src=x> javascript:alert(1) https://example.org/a?b=1');
  await expect(bubbles(page).last().getByRole('link')).toHaveAttribute('href', 'https://example.org/a?b=1');
  await expectAccessible(page);

  const withPriya = findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndPriya);
  await navigateInApp(page, `/demo/chat/${withPriya.id}`);
  await expect(page.getByRole('heading', { name: priya.name })).toBeVisible();
  sendChatMessage(demo, withPriya, priya, 'Thanks!');
  await expect(bubbles(page).last()).toHaveText('Thanks!');
  await typeAndSend(page, 'Any time');
  await expect.poll(() => withPriya.messages.at(-1)?.text).toBe('Any time');

  await button(page, 'Chat').click();
  await page.getByRole('button', { name: /Deleted User/ }).click();
  await expect(page).toHaveURL('/demo/404');
});

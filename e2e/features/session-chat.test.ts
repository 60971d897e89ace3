import type { Page } from '@playwright/test';
import {
  sessionChatChannel,
  newSessionChatMessage,
  sessionChatOf,
  postSessionChatMessage,
} from '@sandbox/features/session/chat-records';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { fastForwardUntil } from '../support/clock';
import { expect, PHONE, test } from '../support/journey';
import { navigateInApp } from '../support/navigation';
import { watchSockets } from '../support/sockets';

const SESSION_ID = 205;
const SESSION = `/demo/modules/2/agenda/session/${SESSION_ID}`;

const field = (page: Page) => page.getByLabel('Say something...');
const rows = (page: Page) => page.getByRole('tabpanel').getByRole('listitem');
const row = (page: Page, text: string | RegExp) => rows(page).filter({ hasText: text });

async function visitOtherPage(page: Page, meanwhile?: () => Promise<void>): Promise<void> {
  await navigateInApp(page, '/demo/modules/2/agenda');
  await expect(field(page)).toHaveCount(0);
  await meanwhile?.();
  await navigateInApp(page, SESSION);
}

async function sendMessage(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  await field(page).press('Enter');
}

/**
 * Adds messages, of which "Remark 1." is the oldest. Their times are in another time zone, as some servers send them.
 */
function fillHistory(event: SandboxEvent, count: number): void {
  const inAthens = (time: string) => new Date(Date.parse(time) + 3 * 3_600_000).toISOString().replace('Z', '+03:00');
  for (let n = 1; n <= count; n++) {
    const message = newSessionChatMessage(event, [40 + (n % 7), count - n + 1, `Remark ${n}.`]);
    postSessionChatMessage(event, SESSION_ID, { ...message, time: inAthens(message.time) });
  }
}

test('two people chat with mentions and emojis, and a deletion completes after its page is closed', async ({
  page,
  visit,
  visitInSecondBrowser,
  sandbox,
}) => {
  await visit(SESSION, { as: CAST.maya });
  const tom = await visitInSecondBrowser(SESSION, { as: CAST.tom });
  await expect(field(tom)).toBeVisible();

  await field(page).pressSequentially('Hello @');
  const people = page.getByRole('dialog').getByRole('button');
  await expect(people).toHaveCount(10);
  const releaseResponse = sandbox.traffic.hold('search=Lindqvist');
  await page.getByRole('dialog').getByRole('searchbox').fill('Lindqvist');
  await expect(people, 'people who were found before').toHaveCount(0);
  releaseResponse();
  await people.filter({ hasText: 'Tom Lindqvist' }).click();
  await expect(field(page)).toHaveValue('Hello @Tom Lindqvist');
  await expect(page.getByRole('dialog')).toBeHidden();
  await visitOtherPage(page);
  await expect(field(page)).toHaveValue('Hello @Tom Lindqvist');
  await field(page).pressSequentially(' :)');
  await field(page).press('Enter');
  await expect(row(tom, '🙂').getByRole('link', { name: '@Tom Lindqvist' })).toHaveAttribute('href', '/demo/people/2');

  await sendMessage(page, 'use <div>, not <span>, if x<y');
  await expect(row(tom, 'use <div>, not <span>, if x<y')).toBeVisible();

  await tom.getByRole('button', { name: 'Emoji Picker' }).click();
  await tom.getByRole('menuitem', { name: /grinning face with big eyes/ }).click();
  await expect(row(page, '😃').getByText('😃')).toHaveCSS('font-size', '32px');
  await expect(field(tom)).toHaveValue('');

  await expect(row(page, '😃').getByRole('button', { name: 'Options' })).toHaveCount(0);
  await row(page, 'Hello').getByRole('button', { name: 'Options' }).click();
  const release = sandbox.traffic.hold(/^DELETE/);
  await page.getByRole('button', { name: 'Delete Message' }).click();
  await expect(page.locator('ion-popover')).toHaveCount(0);
  await visitOtherPage(page, async () => {
    release();
    await expect(rows(tom)).toHaveText([/<div>/, /😃/]);
  });
  await expect(rows(page)).toHaveText([/<div>/, /😃/]);
});

// Disable the content security policy. If the sanitiser misses an event handler, the handler then runs and logs an
// error, which fails the test. With the policy, the browser would also report the handlers that the sanitiser removes.
test.describe('without a content security policy', () => {
  test.use({ bypassCSP: true });

  test("scripts in typed or forged messages don't run, and links get no token", async ({
    page,
    visit,
    sandbox,
    demo,
    context,
  }) => {
    await visit(SESSION, { as: CAST.maya });
    await expect(field(page)).toBeVisible();
    const oddPicture = '{"uuid":"b","message":"Odd","time":"2026","author":{"id":2,"app_picture":5}}';
    for (const forged of ['{', 'null', '{"uuid":"a","message":"No author","time":"2026"}', oddPicture]) {
      sandbox.realtime.publish(sessionChatChannel(demo, SESSION_ID), 'NewMessage', forged);
    }
    const bait = `${sandbox.thirdPartyOrigin}/outside/call/1/?${sandbox.apiOrigin}/api/`;
    const markup = `<img src=x onerror="console.error(1)"><a href="javascript:console.error(2)">one</a> <iframe src="/"></iframe><i>two</i>
    <pv-tag data-tagged-id="../404">three</pv-tag> <b>four</b>`;
    postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, markup]));
    await sendMessage(page, `${markup} ${bait}`);

    const bubble = rows(page).locator('.pv-rich-text');
    await expect(bubble.locator('b')).toHaveText(['four', 'four']);
    await expect(rows(page)).toHaveCount(2);
    await expect(bubble.locator('img, iframe, i')).toHaveCount(0);
    await expect(bubble.getByRole('link')).toHaveText([bait]);
    const [openedPage] = await Promise.all([context.waitForEvent('page'), bubble.getByRole('link').click()]);
    await expect(openedPage).toHaveURL(bait);
    expect(sandbox.traffic.requests('download-token')).toEqual([]);
  });
});

test('the chat shows an error if its login is rejected, and retries a login that fails', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail('chat-login', { status: 404, times: 1 });
  await visit(SESSION, { as: CAST.maya });
  await expect(page.getByText('Failed to connect to chat room.')).toBeVisible();

  sandbox.traffic.fail('chat-login', { times: 1 });
  await page.reload();
  await sendMessage(page, 'Can you hear me?');
  await expect(rows(page)).toHaveText(/Can you hear me/);
  expect(sandbox.traffic.requests('chat-login').map(({ status }) => status)).toEqual([404, 500, 200]);
});

test("a failed message returns to the field, and a message that can't be deleted stays visible", async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(SESSION, { as: CAST.maya });
  await sendMessage(page, 'x'.repeat(501));
  await expect(page.getByText("You've reached the limit of 500 characters")).toBeVisible();
  await expect(page.getByRole('button', { name: 'Send' })).toBeDisabled();

  sandbox.traffic.fail(/POST.*chat-messages/, { times: 1 });
  await sendMessage(page, 'Worth a second try');
  await expect(page.locator('pv-notification')).toHaveCount(1);
  await expect(field(page)).toHaveValue('Worth a second try');
  await page.getByRole('button', { name: 'Send' }).click();

  sandbox.traffic.fail('DELETE');
  await row(page, 'Worth a second try').getByRole('button', { name: 'Options' }).click();
  await page.getByRole('button', { name: 'Delete Message' }).click();
  await expect.poll(() => sandbox.traffic.requests('DELETE')[0]?.status).toBe(500);
  await expect(rows(page)).toHaveCount(1);
});

test('messages that fail after the page is closed return to the field, before the draft', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(SESSION, { as: CAST.maya });
  const sends = /POST.*chat-messages/;
  sandbox.traffic.fail(sends, { times: 2 });
  const release = sandbox.traffic.hold(sends);
  await sendMessage(page, 'Who pays?');
  await sendMessage(page, 'And who maintains it?');
  await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(2);
  await field(page).fill('In our town');
  await visitOtherPage(page, async () => {
    release();
    await expect.poll(() => sandbox.traffic.requests(sends).map(({ status }) => status)).toEqual([500, 500]);
  });
  await expect(field(page)).toHaveValue('Who pays?\nAnd who maintains it?\nIn our town');
  await expect(rows(page)).toHaveCount(0);
});

test('after a lost connection, the chat shows new messages and removes deleted ones', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  fillHistory(demo, 2);
  await visit(SESSION, { as: CAST.maya });
  await expect(rows(page)).toHaveCount(2);
  sandbox.realtime.dropConnections();
  postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, 'Said meanwhile']));
  await expect(rows(page)).toHaveText([/Remark 1/, /Remark 2/, /Said meanwhile/]);

  const loseConnectionForMinutes = () => {
    sandbox.realtime.dropConnections();
    sandbox.advanceClock({ minutes: 3 });
  };
  loseConnectionForMinutes();
  const history = sessionChatOf(demo, SESSION_ID);
  history.splice(1, 1);
  await expect(rows(page)).toHaveText([/Remark 1/, /Said meanwhile/]);

  loseConnectionForMinutes();
  for (let n = 1; n <= 40; n++)
    postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, `More ${n}.`]));
  await expect(row(page, 'More 40.')).toBeInViewport();
  await rows(page).first().scrollIntoViewIfNeeded();
  await expect(rows(page)).toHaveCount(42);
});

test('a deletion reaches other users after the connection was lost for minutes', async ({
  page,
  visit,
  visitInSecondBrowser,
  sandbox,
  demo,
}) => {
  await visit(SESSION, { as: CAST.maya });
  await sendMessage(page, 'An insult');
  const tom = await visitInSecondBrowser(SESSION, { as: CAST.tom });
  await expect(rows(tom)).toHaveCount(1);
  sandbox.realtime.isDown = true;
  sandbox.realtime.dropConnections();
  await page.clock.fastForward('03:00');
  sandbox.advanceClock({ minutes: 3 });

  // Let connections work again, and move Tom's clock on until he has reconnected and loaded the missed message. On a
  // slow machine, Maya may have reconnected by then, too.
  postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, 'Said meanwhile']));
  sandbox.realtime.isDown = false;
  await tom.clock.fastForward(30_000);
  await fastForwardUntil(tom, (expectNow) => expectNow(rows(tom)).toHaveCount(2));
  await row(page, 'An insult').getByRole('button', { name: 'Options' }).click();
  await page.getByRole('button', { name: 'Delete Message' }).click();
  await expect.poll(() => sandbox.traffic.requests('DELETE')[0]?.status).toBe(204);
  await page.clock.fastForward(30_000);
  await fastForwardUntil(page, (expectNow) => expectNow(rows(tom)).toHaveText([/Said meanwhile/]));
});

test("a message with an open menu doesn't move while others write", async ({ page, visit, demo }) => {
  fillHistory(demo, 30);
  await visit(SESSION, { as: CAST.maya });
  await sendMessage(page, 'Mine');
  const ownRow = row(page, 'Mine');
  await ownRow.getByRole('button', { name: 'Options' }).click();
  await expect(page.getByRole('button', { name: 'Delete Message' })).toBeVisible();
  const { y = NaN } = (await ownRow.boundingBox()) ?? {};
  for (let n = 1; n <= 5; n++)
    postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, `More ${n}.`]));
  await expect(row(page, 'More 5.')).toBeAttached();
  expect((await ownRow.boundingBox())?.y).toBeCloseTo(y, 0);

  await page.keyboard.press('Escape');
  await expect(row(page, 'More 5.')).toBeInViewport();
});

test('older messages load on scrolling up, and a link opens the history at an older message', async ({
  page,
  visit,
  demo,
}) => {
  fillHistory(demo, 150);
  const cursor = `after~${sessionChatOf(demo, SESSION_ID).at(-61)?.id ?? 0}`;
  await visit(`${SESSION}?chatCursor=${cursor}&from=alert`, { as: CAST.maya });
  await expect(row(page, 'Remark 60.')).toBeAttached();
  await expect(page).toHaveURL(`${SESSION}?from=alert`);

  await row(page, 'Remark 31.').scrollIntoViewIfNeeded();
  await page.getByRole('button', { name: /bottom|latest/i }).click();
  await expect(row(page, 'Remark 150.')).toBeInViewport();

  await expect(async () => {
    await rows(page).first().scrollIntoViewIfNeeded();
    await expect(row(page, 'Remark 1.')).toBeInViewport({ timeout: 500 });
  }).toPass();
  postSessionChatMessage(demo, SESSION_ID, newSessionChatMessage(demo, [2, 0, 'Just now']));
  await expect(rows(page)).toHaveCount(151);
  await expect(row(page, 'Remark 1.')).toBeInViewport();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('messages that arrive while another tab is open show a dot, and are all in the history', async ({
    page,
    visit,
    sandbox,
    demo,
  }) => {
    const untilReceived = watchSockets(page);
    await visit(SESSION, { as: CAST.maya });
    await expect.poll(() => sandbox.traffic.requests('chat-messages/cursor')[0]?.status).toBe(200);
    fillHistory(demo, 100);
    await untilReceived('Remark 100.');

    await page.getByRole('tab', { name: 'Chat New activity' }).click();
    await expect(row(page, 'Remark 100.')).toBeInViewport();
    await expect(page.getByRole('img', { name: 'New activity' })).toBeHidden();
    await expect(rows(page)).toHaveCount(60);
    await sendMessage(page, 'Hello');
    await expect(rows(page)).toHaveCount(61);
    await rows(page).first().scrollIntoViewIfNeeded();
    await expect(rows(page)).toHaveCount(101);
    await expect(row(page, 'Remark 41.')).toBeInViewport();
  });
});

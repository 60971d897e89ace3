import { sendNotification } from '@sandbox/features/alerts/records';
import { newSessionChatMessage, postSessionChatMessage } from '@sandbox/features/session/chat-records';
import { CAST } from '@sandbox/platform/cast';
import { hideTabBriefly } from '../support/clock';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { logOut } from '../support/login-steps';

const { maya } = CAST;
const tom = { first_name: 'Tom', last_name: 'Lindqvist' };
const meeting = (event_type: string) => ({ event_type, sender: tom, receiver: null });

test('private messages show notifications, also after a malformed message or a dropped socket', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  for (const data of ['{not json', 'null']) sandbox.realtime.publish(demo.privateChannel(maya), 'invite_sent', data);
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(page.getByText('Tom Lindqvist would like to schedule a meeting with you')).toBeVisible();
  await page.getByRole('button', { name: 'Dismiss notification' }).press('Enter');
  await expect(page.getByText('New Meeting Request')).toBeHidden();

  sandbox.realtime.dropConnections();
  const event_type = 'business_card_request_sent';
  demo.publishTo(maya, event_type, { event_type, request: { card: { profile: tom } } });
  await expect(page.getByText('Tom Lindqvist would like to exchange business cards with you')).toHaveCount(1);
  await expect.poll(() => sandbox.realtime.connectionCount).toBe(1);
});

test('live messages arrive on a network that blocks WebSockets', async ({ page, visit, demo, sandbox }) => {
  sandbox.blocksWebSockets = true;
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  const card = page.getByText('Tom Lindqvist would like to schedule a meeting with you');
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(card).toBeVisible();
  await page.getByRole('button', { name: 'Dismiss notification' }).press('Enter');
  await expect(card).toBeHidden();

  sandbox.realtime.dropConnections();
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(card).toBeVisible();
});

test('the realtime token is renewed before it expires, or after a sleep during which it has expired', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const tokens = () => sandbox.traffic.requests('/get-ably-token/').length;
  const connections: string[] = [];
  let connectedFrames = 0;
  page.on('websocket', (socket) => {
    if (!socket.url().includes('access_token')) return;
    connections.push(socket.url());
    // The realtime service sends a `connected` frame when a client connects, and another for each renewed token.
    socket.on('framereceived', ({ payload }) => {
      if (String(payload).includes('"action":4,')) connectedFrames++;
    });
  });
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  sandbox.realtime.expireTokens({ inSeconds: 20 });
  await expect.poll(() => connectedFrames).toBe(2);
  sandbox.advanceClock({ minutes: 1 });
  const card = page.getByText('Tom Lindqvist would like to schedule a meeting with you');
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(card).toBeVisible();
  expect(connections).toHaveLength(1);
  await page.getByRole('button', { name: 'Dismiss notification' }).press('Enter');
  await expect(card).toBeHidden();

  sandbox.advanceClock({ hours: 2 });
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(card).toBeVisible();
  expect([connections.length, tokens()]).toEqual([2, 3]);
});

test('the app replaces realtime connections that failed permanently, and shows the missed messages', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to connect to ably/);
  await visit('/demo/modules/2/agenda/session/205', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await expect(page.getByLabel('Say something...')).toBeVisible();

  sandbox.realtime.failConnections();
  postSessionChatMessage(demo, 205, newSessionChatMessage(demo, [2, 0, 'Said meanwhile']));
  await page.clock.fastForward(19_000);
  expect(sandbox.realtime.connectionCount).toBe(0);
  await page.clock.fastForward(11_000);
  await waitForSubscribers(demo, { person: maya });
  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(page.getByText('Tom Lindqvist would like to schedule a meeting with you')).toBeVisible();
  await page.clock.fastForward(2000);
  await expect(page.getByText('Said meanwhile')).toBeVisible();
  expect(sandbox.realtime.connectionCount).toBe(2);
});

test('a rejected token request is retried only when the user returns, and shows no error', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/Failed to connect to ably/, /403/);
  await visit('/demo/modules/2/agenda/session/205', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await expect(page.getByLabel('Say something...')).toBeVisible();

  for (const path of ['/get-ably-token/', '/chat-login/']) sandbox.traffic.fail(path, { status: 403, times: 1 });
  sandbox.realtime.expireTokens();
  const statuses = () => sandbox.traffic.requests(/get-ably-token|chat-login/).map(({ status }) => status);
  await expect.poll(statuses).toEqual([200, 200, 403, 403]);
  await expect(page.locator('pv-notification')).toHaveCount(0);
  await page.clock.runFor('10:00');
  expect(statuses()).toHaveLength(4);
  await expect(page.getByLabel('Say something...')).toBeVisible();

  await hideTabBriefly(page);
  await waitForSubscribers(demo, { person: maya });
  expect(statuses()).toEqual([200, 200, 403, 403, 200, 200]);
});

test('after a tap on an e-mail link, live messages still arrive', async ({ page, visit, demo }) => {
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  const unloads = page.waitForEvent('console', (message) => message.text() === 'unload announced');
  await page.evaluate(() => {
    addEventListener('beforeunload', () => console.info('unload announced'));
  });
  await page.getByRole('link', { name: 'Write to the help desk' }).click();
  await unloads;

  demo.publishTo(maya, 'invite_sent', meeting('invite_sent'));
  await expect(page.getByText('Tom Lindqvist would like to schedule a meeting with you')).toBeVisible();
});

test('a tap on a notification marks it as read and opens its page', async ({ page, visit, demo, sandbox }) => {
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });

  const entry = sendNotification(demo, maya, {
    title: 'Your profile',
    text: 'Add a <photo>',
    deeplink: '/demo/user/profile?from=card',
  });
  await expect(page).toHaveTitle(/^\(1\)/);
  const markAsRead = sandbox.traffic.hold(`POST /api/apps/demo/me/notifications/${entry.id}/read/`);
  await page.getByRole('button', { name: 'Your profile Add a <photo>' }).click();
  await expect(page).toHaveURL('/demo/user/profile?from=card');

  await expect(page).not.toHaveTitle(/^\(/);
  markAsRead();
  await expect.poll(() => entry.read).toBe(true);
  await expect(page).not.toHaveTitle(/^\(/);
});

test('a visitor gets no meeting notifications, opens one socket, and reports no presence', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const sockets: string[] = [];
  page.on('websocket', (socket) => sockets.push(socket.url()));
  await visit('/demo');
  await waitForSubscribers(demo);

  demo.publish('invite_sent', meeting('invite_sent'));
  await page.clock.fastForward(5000);
  await expect(page.getByText('New Meeting Request')).toHaveCount(0);
  expect(sockets).toHaveLength(1);
  expect(sandbox.presence.lastSeenByDevice.size).toBe(0);
});

test('presence recovers from failures and an expired token, and a logout leaves the private channel', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const { presence, realtime } = sandbox;
  // Keep this request pending. It must not delay the report that the user is online.
  sandbox.traffic.hold('/global-banner/');
  await page.route(/signInWithCustomToken/, (route) => route.abort(), { times: 1 });
  const failedSignIn = page.waitForEvent('requestfailed', (request) => request.url().includes('signInWithCustomToken'));
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  await failedSignIn;
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(presence.lastSeenByDevice.size).toBe(1);
  }).toPass();

  presence.lastSeenByDevice.clear();
  presence.dropConnections();
  await page.clock.fastForward(60_000);
  await expect.poll(() => presence.lastSeenByDevice.size).toBe(1);

  presence.lastSeenByDevice.clear();
  sandbox.advanceClock({ hours: 1 });
  await waitForSubscribers(demo, { person: maya });
  await page.clock.fastForward('01:00:00');
  await expect.poll(() => presence.lastSeenByDevice.size).toBe(1);

  await logOut(page);
  await expect.poll(() => realtime.subscriberCount(demo.privateChannel(maya))).toBe(0);
  await expect.poll(() => realtime.subscriberCount(demo.name)).toBe(1);
});

test('a restart renews an expired presence login, also in a portal’s event, and a logout deletes that login', async ({
  page,
  visit,
  sandbox,
}) => {
  const { lastSeenByDevice } = sandbox.presence;
  await visit('/portal', { as: maya });
  await expect.poll(() => lastSeenByDevice.size).toBe(1);

  sandbox.advanceClock({ hours: 3 });
  await page.clock.fastForward('03:00:00');
  lastSeenByDevice.clear();
  await page.reload();
  await expect.poll(() => lastSeenByDevice.size).toBe(1);

  await button(page, 'Mayors’ Round Table').click();
  await expect(page).toHaveURL('/private/modules/1/html');
  lastSeenByDevice.clear();
  await page.reload();
  await expect.poll(() => lastSeenByDevice.size).toBe(1);

  await logOut(page);
  const storedPresence = () => page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('presence')));
  await expect.poll(storedPresence).toEqual([]);
});

test('when the server has ended the login, the app leaves the private channel', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });
  const agenda = page.getByRole('link', { name: 'Agenda', exact: true });
  await expect(agenda).toBeVisible();

  sandbox.logins.revokeAll();
  await agenda.click();

  await expect.poll(() => sandbox.realtime.subscriberCount(demo.privateChannel(maya))).toBe(0);
});

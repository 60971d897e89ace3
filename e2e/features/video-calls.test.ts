import type { Page } from '@playwright/test';
import { sendNotification } from '@sandbox/features/alerts/records';
import { videoCallsOf, startVideoCall } from '@sandbox/features/video-calls/records';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { recordSounds } from '../support/sounds';

const { maya, tom, priya } = CAST;

const ringMaya = (demo: SandboxEvent, caller = tom) =>
  startVideoCall(demo, personById(demo, caller.id), personById(demo, maya.id));
const clickButton = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

let sounds: string[];

test.beforeEach(async ({ page, visit, demo }) => {
  sounds = await recordSounds(page);
  await visit('/demo', { as: maya });
  await waitForSubscribers(demo, { person: maya });
});

test('accepting a call opens a window that joins the call, and accepting the next call reuses this window', async ({
  page,
  demo,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/Unsafe (JavaScript )?attempt to initiate navigation/);
  const release = sandbox.traffic.hold('/accept/');
  const { video_call_link } = ringMaya(demo);
  await expect(page.getByRole('heading', { name: tom.name })).toBeVisible();
  await expectAccessible(page);

  const [callWindow] = await Promise.all([page.waitForEvent('popup'), clickButton(page, 'Accept')]);
  expect(callWindow.url()).toBe('about:blank');
  release();

  await expect(callWindow).toHaveURL(video_call_link);
  await expect(callWindow.evaluate('opener.top.location.replace("about:blank")')).rejects.toThrow(
    /permission|denied|insecure/,
  );
  await expect.poll(() => sounds).toEqual(['play incoming-call', 'stop incoming-call']);

  const next = ringMaya(demo, priya);
  await clickButton(page, 'Accept');
  await expect(callWindow).toHaveURL(next.video_call_link);
  expect(page.context().pages()).toHaveLength(2);
});

test('if accepting a call fails, its window closes and an error is shown', async ({ page, demo, sandbox }) => {
  sandbox.traffic.fail('/accept/');
  ringMaya(demo);
  await clickButton(page, 'Accept');

  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect.poll(() => page.context().pages()).toHaveLength(1);
});

test('a call that the caller cancels stops ringing, while an earlier call rings until it is declined', async ({
  page,
  demo,
}) => {
  ringMaya(demo);
  await expect(page.getByRole('heading', { name: tom.name })).toBeVisible();
  ringMaya(demo, priya);
  await expect(page.getByRole('heading', { name: priya.name })).toBeVisible();

  demo.publishTo(maya, 'video_call_declined', { cancelled_by: priya.id, first_name: 'Priya', last_name: 'Raman' });
  await expect(page.getByText('Priya is unavailable to take the call')).toBeVisible();
  await clickButton(page, 'Close');
  await expect(page.locator('ion-modal', { hasText: priya.name })).toHaveCount(0);
  expect(sounds).not.toContain('stop incoming-call');

  // Priya calls again, and the user declines. The message that her call was declined must not end Tom's call.
  ringMaya(demo, priya);
  await page.locator('ion-modal', { hasText: priya.name }).getByRole('button', { name: 'Decline' }).click();
  await expect.poll(() => videoCallsOf(demo)[2]?.state).toBe('declined');
  sendNotification(demo, maya, { title: 'Table booked', text: 'See you there.', deeplink: '/demo' });
  await expect(page.getByText('Table booked')).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(1);

  await clickButton(page, 'Decline');
  await expect.poll(() => videoCallsOf(demo)[0]?.state).toBe('declined');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect.poll(() => sounds.at(-1)).toBe('stop incoming-call');
});

test('blocking a caller asks for confirmation, and is sent only after "Yes"', async ({ page, demo }) => {
  for (const answer of ['No', 'Yes']) {
    ringMaya(demo);
    await clickButton(page, 'Block from calling again');
    await expect(page.getByText('Prevent all future calls from Tom Lindqvist')).toBeVisible();
    await expectAccessible(page);
    await clickButton(page, answer);
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  }

  await expect(page.getByText('Tom has been blocked from calling you')).toBeVisible();
  expect(videoCallsOf(demo).map(({ state }) => state)).toEqual(['ringing', 'blocked']);
});

test('a call stops ringing after a lost connection, during which it may have ended', async ({
  page,
  demo,
  sandbox,
}) => {
  ringMaya(demo);
  await expect(page.getByRole('heading', { name: tom.name })).toBeVisible();
  sandbox.realtime.dropConnections();
  sandbox.advanceClock({ hours: 10 });
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByRole('dialog')).toHaveCount(0));
  await expect.poll(() => sounds.at(-1)).toBe('stop incoming-call');
});

test('a call stops ringing when the login expires', async ({ page, demo, sandbox }) => {
  ringMaya(demo);
  await expect(page.getByRole('heading', { name: tom.name })).toBeVisible();

  sandbox.logins.revokeAll();
  // Announces a chat message, so that the app fetches the chat. The response is a 401, which logs the user out.
  demo.publishTo(maya, 'chatmessage.create', { id: 1, chat: 999 });
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect.poll(() => sounds.at(-1)).toBe('stop incoming-call');
});

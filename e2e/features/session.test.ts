import { devices, type Page } from '@playwright/test';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendAlert } from '@sandbox/features/alerts/records';
import { liveStreamsOf } from '@sandbox/features/live-streams/records';
import { sessionChatChannel } from '@sandbox/features/session/chat-records';
import { videosOf } from '@sandbox/features/videos/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { hideTabBriefly, keepNewOverlaysUntappable, fastForwardUntil, suspendUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { expectPlaying } from '../support/player';

const AGENDA = '/demo/modules/2/agenda';
const session = (id: number) => `${AGENDA}/session/${id}`;
const video = (page: Page) => page.locator('mux-player video');

test('a session opens from the agenda, and can be added to the schedule', async ({ page, visit, demo }) => {
  await visit(`${AGENDA}/list`, { as: CAST.tom });
  await page.getByText('The fifteen-minute neighbourhood').first().click();

  await expect(page.getByRole('heading', { level: 1, name: 'The fifteen-minute neighbourhood' })).toBeVisible();
  await expect(page).toHaveTitle(/The fifteen-minute neighbourhood/);
  await expect(page.getByText(/Wednesday,? 10 June at 10:00 - 11:30/)).toBeVisible();
  await expect(page.getByRole('button', { name: /Yuna Park/ })).toBeVisible();
  await expect(button(page, 'Harbour district master plan')).toBeVisible();
  await expect(page.getByRole('tab')).toHaveText([/Chat/, /Notes/]);

  await button(page, 'Add to Schedule').click();
  await button(page, 'Add').click();
  await expect(button(page, 'Remove from Schedule')).toBeVisible();
  expect(personById(demo, CAST.tom.id).personal_agenda).toEqual([204]);
});

test('a session asks visitors to log in, and an unknown session shows a 404 page', async ({ page, visit, sandbox }) => {
  await visit(session(999));
  await expect(page).toHaveURL('/demo/404');

  await visit(session(203));
  await expect(page.getByText('You must be logged in to view this content.')).toBeVisible();
  await expect(page.getByText('You must be logged in to chat')).toBeVisible();
  expect(sandbox.traffic.requests('chat-login')).toEqual([]);
  await button(page, 'Add to Schedule').click();
  await expect(page.getByText('You must be logged in to add a session to your schedule')).toBeVisible();
});

test('a stream plays when it goes live and when its URL changes, and the player can be hidden', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit(session(206), { as: CAST.maya });
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();
  await waitForSubscribers(demo);
  await expectAccessible(page);

  demo.publish('livestream.update', { id: 2, status: 'active' });
  demo.publish('livestream.update', Object.assign(findByIdOr404(liveStreamsOf(demo), 2), { status: 'active' }));
  await expect(page.getByText('The live stream is about to start...')).toBeVisible();
  await expectPlaying(page);

  const stream_url = `${sandbox.apiOrigin}/streams/live-demo-2.m3u8`;
  demo.publish('livestream.update', Object.assign(findByIdOr404(liveStreamsOf(demo), 2), { stream_url }));
  await expect(page.locator('mux-player')).toHaveAttribute('src', stream_url);
  await expectPlaying(page);

  await button(page, 'Hide Player').click();
  await page.reload();
  await expect(button(page, 'Show Player')).toBeVisible();
  await expect(video(page)).toHaveCount(0);
});

test("the player switches to a broadcast's new URL even while a request for the stream is pending", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const read = /live-streams\/1\/$/;
  sandbox.traffic.hold(read);
  await visit(session(203), { as: CAST.maya });
  await fastForwardUntil(page, (expectNow) => expectNow.poll(() => sandbox.traffic.requests(read)).toHaveLength(1));
  const stream_url = `${sandbox.apiOrigin}/streams/live-demo-1.m3u8`;
  demo.publish('livestream.update', Object.assign(findByIdOr404(liveStreamsOf(demo), 1), { stream_url }));
  await expect(page.locator('mux-player')).toHaveAttribute('src', stream_url);
});

const sessionRequest = 'agenda/sessions/204/?';
const newStream = (demo: SandboxEvent) =>
  Object.assign(findByIdOr404(liveStreamsOf(demo), 1), { agenda_session: { id: 204 } });

test('a stream that is added with an alert plays, even if the page was still loading', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const release = sandbox.traffic.hold(sessionRequest, { afterProcessing: true });
  await visit(session(204), { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  await expect.poll(() => sandbox.traffic.requests(sessionRequest).length).toBe(1);
  Object.assign(findByIdOr404(sessionsOf(demo), 204), { livestream: newStream(demo) });
  sendAlert(demo, { title: 'The panel begins now', description_short: 'Watch it here.' });
  await fastForwardUntil(page, (expectNow) =>
    expectNow.poll(() => sandbox.traffic.requests(sessionRequest).length).toBe(2),
  );
  release();
  await expectPlaying(page);
});

test.describe('a stream that is added with an alert', () => {
  test.beforeEach(async ({ page, visit, demo }) => {
    await visit(session(204), { as: CAST.maya });
    await expect(page.getByLabel('Say something...')).toBeVisible();
    await waitForSubscribers(demo, { person: CAST.maya });
  });

  test("plays even while the session's reload is still pending", async ({ page, demo, sandbox }) => {
    const earlierCount = sandbox.traffic.requests(sessionRequest).length;
    const release = sandbox.traffic.hold(sessionRequest, { afterProcessing: true });
    sendAlert(demo, { title: 'The panel begins now', description_short: 'Also on screen.' });
    await fastForwardUntil(page, (expectNow) =>
      expectNow.poll(() => sandbox.traffic.requests(sessionRequest).length).toBeGreaterThan(earlierCount),
    );
    demo.publish('livestream.create', newStream(demo));
    await fastForwardUntil(page, (expectNow) => expectNow(page.locator('mux-player')).toBeVisible());
    await expectPlaying(page);

    // This late response is from before the stream was added, and must not remove the player.
    release();
    await expect.poll(() => sandbox.traffic.requests(sessionRequest).at(-1)?.status).toBe(200);
    await expectPlaying(page);
  });

  test('is found by reloading the session, even if the first reload fails', async ({ page, demo, sandbox }) => {
    Object.assign(findByIdOr404(sessionsOf(demo), 204), { livestream: newStream(demo) });
    sandbox.traffic.fail(sessionRequest, { times: 1 });
    sendAlert(demo, { title: 'The hall is full', description_short: 'Watch it here.' });
    await fastForwardUntil(page, (expectNow) => expectNow(page.locator('mux-player')).toBeVisible());
    await expectPlaying(page);
  });
});

test('a broadcast that has ended does not play again before its recording', async ({ page, visit, demo, sandbox }) => {
  Object.assign(findByIdOr404(sessionsOf(demo), 203), { video: videosOf(demo)[0] });
  await visit(session(203), { as: CAST.maya });
  await expectPlaying(page);
  await waitForSubscribers(demo);
  const change = (fields: object) =>
    demo.publish('livestream.update', Object.assign(findByIdOr404(liveStreamsOf(demo), 1), fields));
  const release = sandbox.traffic.hold('/playback-ids/');
  const notLive = page.getByText('This stream is not live at the moment');
  change({ status: 'idle' });
  const isClosed = () => video(page).evaluate(({ duration }: HTMLVideoElement) => duration < Infinity);
  await expect.poll(isClosed).toBe(true);
  await expect(notLive).toBeHidden();
  await video(page).evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration - 1));
  await expect(notLive).toBeVisible();

  change({ complete: true });
  await expect(notLive).toBeHidden();
  expect(await video(page).evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
  release();
  await fastForwardUntil(page, (expectNow) =>
    expectNow(page.locator('mux-player')).toHaveAttribute('src', /recording-1/),
  );
});

test('a session whose stream was deleted stays open, and then plays its recording', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const [video = null] = videosOf(demo);
  const releaseToken = sandbox.traffic.hold('/get-ably-token/');
  await visit(session(206), { as: CAST.maya });
  const notLive = page.getByText('This stream is not live at the moment');
  await expect(notLive).toBeVisible();
  const streams = liveStreamsOf(demo);
  streams.splice(streams.indexOf(findByIdOr404(streams, 2)), 1);
  releaseToken();
  const statuses = () => sandbox.traffic.requests(/live-streams\/2\/$/).map(({ status }) => status);
  await fastForwardUntil(page, (expectNow) => expectNow.poll(statuses).toEqual([404]));
  await page.waitForLoadState('networkidle');
  await expect(notLive).toBeVisible();

  Object.assign(findByIdOr404(sessionsOf(demo), 206), { livestream: null, video });
  await suspendUntil(page, demo.inMinutes(60));
  await expectPlaying(page);
});

test.describe('on a phone', () => {
  test.use({ ...PHONE, userAgent: devices['Pixel 7'].userAgent });

  test("rotating and resizing the screen keeps the player and the chat's draft", async ({ page, visit }) => {
    await visit(session(203), { as: CAST.maya });
    await expectPlaying(page);
    const player = await video(page).elementHandle();
    await page.getByRole('tab', { name: 'Chat' }).click();
    await page.getByLabel('Say something...').fill('Half a thought');

    // Simulates an open on-screen keyboard.
    await page.setViewportSize({ width: 390, height: 340 });
    await expect(page.getByRole('heading', { level: 1 })).toBeHidden();
    await expect(page.getByLabel('Say something...')).toBeFocused();

    await page.setViewportSize({ width: 844, height: 390 });
    await expect(page.getByRole('tablist')).toBeHidden();
    await expect(button(page, 'Remove from Schedule')).toBeHidden();
    await expect(video(page)).toBeVisible();

    await page.setViewportSize({ width: 1200, height: 800 });
    await expect(page.getByRole('tab').first()).toHaveText(/Chat/);
    await page.setViewportSize(PHONE.viewport);
    await expect(page.getByRole('tab', { selected: true })).toHaveText(/Content/);

    await page.getByRole('tab', { name: 'Chat' }).click();
    await expect(page.getByLabel('Say something...')).toHaveValue('Half a thought');
    expect(await player.evaluate(({ isConnected }) => isConnected)).toBe(true);
  });
});

test("a simulive video starts at the session's start, from the broadcast's current position", async ({
  page,
  visit,
  demo,
}) => {
  const broadcast = findByIdOr404(sessionsOf(demo), 209);
  Object.assign(broadcast, { start: demo.inMinutes(5), video: { ...broadcast.video, duration: 3600 } });
  await visit(session(209), { as: CAST.maya });
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();

  await page.clock.fastForward('05:00');
  await expect(page.locator('mux-player')).toHaveAttribute('stream-type', 'live');
  await expect(page.locator('mux-player')).toHaveAttribute('start-time', /^\d/, { timeout: 30_000 });
});

test('the Zoom page gets its configuration and new signatures, and leaving it asks for confirmation', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(session(207), { as: CAST.maya });
  const zoom = page.frameLocator('[title="Zoom session"]');
  await expect(zoom.getByRole('status')).toHaveText('Maya Okafor is in meeting 91377204668 with signature 1.');

  // A message with the right origin is ignored unless its source is the iframe.
  await page.evaluate(
    (origin) => dispatchEvent(new MessageEvent('message', { origin, source: window, data: { zoomResponseAction: 0 } })),
    sandbox.thirdPartyOrigin,
  );
  await zoom.getByRole('button').click();
  await expect(zoom.getByRole('status')).toContainText('signature 2.');
  expect(sandbox.traffic.requests('/zoom/signature/')).toHaveLength(2);

  await page.getByRole('link', { name: 'Documents' }).click();
  await button(page, 'Cancel').click();
  await expect(page.getByText('Leave Zoom Session')).toBeHidden();
  await expect(zoom.getByRole('status')).toContainText('signature 2.');
  await page.getByRole('link', { name: 'Documents' }).click();
  await button(page, 'Confirm').click();
  await expect(page).toHaveURL(/document/);
});

test("a session's video call and networking room open in a new tab", async ({ page, visit, context }) => {
  for (const [id, name, text] of [
    [211, /Join Meeting/, 'You have joined the call.'],
    [208, /Join now/i, 'You have joined the room.'],
  ] as const) {
    await visit(session(id), { as: CAST.maya });
    const join = page.getByRole('button', { name });
    await join.waitFor();
    const [openedPage] = await Promise.all([context.waitForEvent('page'), join.click()]);
    await expect(openedPage.getByText(text)).toBeVisible();
    await openedPage.close();
  }
});

test('an embedded call starts on time, and confirming the "Up next" dialog opens the next session', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  Object.assign(findByIdOr404(sessionsOf(demo), 203), {
    livestream: null,
    video_call: 9,
    start: demo.inMinutes(2),
    end: demo.inMinutes(8),
  });
  await visit(session(203), { as: CAST.maya });
  await expect(page.getByText('This session has not started yet.')).toBeVisible();
  await expect(page.getByLabel('Say something...')).toBeVisible();

  await page.clock.fastForward('02:00');
  await expect(page.getByTitle('Video call')).toHaveAttribute('src', /&embedded=true$/);
  await expect(page.frameLocator('[title="Video call"]').getByText('You have joined the call.')).toBeVisible();

  await page.clock.fastForward('05:30');
  const prompt = page.getByRole('dialog', { name: 'Up next...' });
  const next = prompt.getByRole('button', { name: /Heat networks.*Canal Studio.*Starts in 0\d:\d\d/ });
  await fastForwardUntil(page, (expectNow) => expectNow(next).toBeVisible());
  expect(sandbox.traffic.requests('whats-next')[0]?.url).toMatch(/start__gte=2026-06-10T10:2[\d:.]+%2B01:00/);
  await expectAccessible(page);

  await page.clock.fastForward('00:30');
  await button(page, 'Confirm').click();
  await expect(page.getByRole('heading', { level: 1, name: 'Heat networks that pay their way' })).toBeVisible();
  await expect(page.getByText('There are no messages here yet')).toBeVisible();
  await expect(page.locator('iframe')).toHaveCount(0);
  const listeners = () => [203, 205].map((id) => sandbox.realtime.subscriberCount(sessionChatChannel(demo, id)));
  await expect.poll(listeners).toEqual([0, 1]);

  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(page).toHaveURL(/document/);
  await expect.poll(listeners).toEqual([0, 0]);
});

test('the "Up next" dialog opens once per end time, and not while the user confirms leaving the page', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const zoom = Object.assign(findByIdOr404(sessionsOf(demo), 207), { end: demo.inMinutes(2) });
  await visit(session(207), { as: CAST.maya });
  await expect(page.frameLocator('[title="Zoom session"]').getByRole('status')).toContainText('is in meeting');
  const prompt = page.getByRole('dialog', { name: 'Up next...' });
  const requestCount = () => sandbox.traffic.requests('whats-next').length;

  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(page.getByText('Leave Zoom Session')).toBeVisible();
  await page.clock.fastForward('01:30');
  await fastForwardUntil(page, (expectNow) => expectNow.poll(requestCount).toBe(1));
  await page.waitForLoadState('networkidle');
  await expect(prompt).toHaveCount(0);
  await button(page, 'Cancel').click();
  await expect(prompt).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(prompt).toHaveCount(0);

  await page.getByRole('link', { name: 'Documents' }).click();
  await button(page, 'Confirm').click();
  await expect(page).toHaveURL(/document/);
  await page.goBack();
  await expect(page.getByTitle('Zoom session')).toBeVisible();
  await page.clock.fastForward(10_000);
  await page.waitForLoadState('networkidle');
  expect(requestCount()).toBe(1);

  // The organiser extends the session.
  Object.assign(zoom, { end: demo.inMinutes(5) });
  await suspendUntil(page, demo.inMinutes(4));
  await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeVisible());
  expect(requestCount()).toBe(2);
});

test('the "Up next" dialog opens if the phone wakes up minutes after the session, but not hours after', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const talk = Object.assign(findByIdOr404(sessionsOf(demo), 204), { end: demo.inMinutes(10) });
  await visit(session(204), { as: CAST.maya });
  await expect(page.getByLabel('Say something...')).toBeVisible();
  await suspendUntil(page, demo.inMinutes(120));
  await page.clock.fastForward(10_000);
  await page.waitForLoadState('networkidle');
  expect(sandbox.traffic.requests('whats-next')).toEqual([]);

  // The organiser extends the session.
  Object.assign(talk, { title: 'Questions and answers', end: demo.inMinutes(130) });
  await suspendUntil(page, demo.inMinutes(122));
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByRole('heading', { name: talk.title })).toBeVisible());
  Object.assign(findByIdOr404(sessionsOf(demo), 203), { start: demo.inMinutes(130), end: demo.inMinutes(135) });
  Object.assign(findByIdOr404(sessionsOf(demo), 205), { start: demo.inMinutes(130), end: demo.inMinutes(160) });
  await suspendUntil(page, demo.inMinutes(140));
  const prompt = page.getByRole('dialog', { name: 'Up next...' });
  await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeVisible());
  await expect(prompt.getByRole('button', { name: /Heat networks.*In progress/ })).toBeVisible();

  // The phone goes to sleep while the dialog is open.
  talk.end = demo.inMinutes(1010);
  await suspendUntil(page, demo.inMinutes(1000));
  await page.clock.fastForward(30_000);
  await expect(prompt).toHaveCount(0);
  await expect(page).toHaveURL(session(204));

  // The phone goes to sleep again after a failed request.
  sandbox.traffic.fail('whats-next', { times: 1 });
  await page.clock.fastForward('09:00');
  await fastForwardUntil(page, (expectNow) =>
    expectNow.poll(() => sandbox.traffic.requests('whats-next').length).toBe(2),
  );
  await suspendUntil(page, demo.inMinutes(1200));
  await page.clock.fastForward(10_000);
  await page.waitForLoadState('networkidle');
  expect(sandbox.traffic.requests('whats-next')).toHaveLength(2);
});

for (const [device, options] of Object.entries({ laptop: {}, phone: PHONE }))
  test.describe(`on a ${device}`, () => {
    test.use(options);

    test('the "Up next" dialog does not interrupt a user who is typing, and does not open the next session', async ({
      page,
      visit,
      demo,
    }) => {
      findByIdOr404(sessionsOf(demo), 204).end = demo.inMinutes(2);
      await visit(session(204), { as: CAST.maya });
      await page.getByRole('tab', { name: 'Chat' }).click();
      const field = page.getByLabel('Say something...');
      await field.pressSequentially('To sum up: ');
      await page.clock.fastForward('01:30');
      const prompt = page.getByRole('dialog', { name: 'Up next...' });
      await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeVisible());
      await page.keyboard.type('more trees');
      await expect(field).toHaveValue('To sum up: more trees');
      const isCovered = (writing: Element) => {
        const { left, bottom } = writing.getBoundingClientRect();
        return document.elementsFromPoint(left + 50, bottom - 10).some((one) => one.matches('pv-now-next-dialog *'));
      };
      expect(await field.evaluate(isCovered)).toBe(false);

      await page.clock.fastForward(30_000);
      await expect(prompt).toHaveCount(0);
      await expect(page).toHaveURL(session(204));
      await page.keyboard.type(', fewer cars');
      await expect(field).toHaveValue('To sum up: more trees, fewer cars');
    });
  });

test('the "Up next" dialog closes if the session is extended', async ({ page, visit, demo, sandbox }) => {
  const talk = Object.assign(findByIdOr404(sessionsOf(demo), 204), { end: demo.inMinutes(2) });
  const alertAttendees = async (title: string) => {
    sendAlert(demo, { title, description_short: 'There are questions.' });
    await expect(page.getByText(title)).toBeVisible();
    await page.clock.fastForward(10_000);
  };
  const release = sandbox.traffic.hold('whats-next');
  await visit(session(204), { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  await page.clock.fastForward('01:30');
  await page.clock.fastForward(10_000);
  await fastForwardUntil(page, (expectNow) =>
    expectNow.poll(() => sandbox.traffic.requests('whats-next').length).toBe(1),
  );
  talk.end = demo.inMinutes(5);
  await alertAttendees('Three minutes more');
  await expect(page.getByText('10:00 - 10:20')).toBeVisible();
  release();
  talk.title = 'Questions and answers';
  await alertAttendees('Ask away');
  await expect(page.getByRole('heading', { name: talk.title })).toBeVisible();
  const prompt = page.getByRole('dialog', { name: 'Up next...' });
  await expect(prompt).toHaveCount(0);

  await page.clock.fastForward('02:20');
  await page.clock.fastForward(10_000);
  await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeVisible());
  talk.end = demo.inMinutes(20);
  await alertAttendees('Ten minutes more');
  await expect(prompt).toHaveCount(0);
  await expect(page).toHaveURL(session(204));
});

for (const situation of [
  'another browser tab is open',
  'the video is in full screen',
  'the phone is asleep',
  'an alert is open',
  'a tab of the session has the focus',
])
  test(`the "Up next" dialog waits for a tap while ${situation}`, async ({ page, visit, demo }) => {
    findByIdOr404(sessionsOf(demo), 203).end = demo.inMinutes(2);
    await visit(session(203), { as: CAST.maya });
    await waitForSubscribers(demo, { person: CAST.maya });
    await expectPlaying(page);
    const fullScreen = page.locator('mux-player').getByRole('button', { name: /full ?screen/ });
    if (situation === 'the video is in full screen') await fullScreen.click();
    await page.clock.fastForward('01:30');
    const prompt = page.getByRole('dialog', { name: 'Up next...' });
    await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeVisible());
    const letTimePass = () => page.clock.fastForward(30_000);
    if (situation === 'another browser tab is open') {
      await hideTabBriefly(page, letTimePass);
    } else if (situation === 'the phone is asleep') {
      await suspendUntil(page, demo.inMinutes(7));
      await letTimePass();
    } else if (situation === 'an alert is open') {
      sendAlert(demo, { title: 'Lost keys', description_short: 'Are they yours?', alert_type: 'popup' });
      await expect(page.getByText('Are they yours?')).toBeVisible();
      await letTimePass();
      await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();
    } else if (situation === 'a tab of the session has the focus') {
      await expect(prompt).toBeFocused();
      await page.getByRole('tab').first().focus();
      await letTimePass();
    } else {
      await letTimePass();
      // Exit full screen with the player's own keyboard shortcut.
      await page.keyboard.press('f');
    }
    await expect(page).toHaveURL(session(203));
    await prompt.getByRole('button', { name: 'Next', exact: true }).click();
    await expect(page).not.toHaveURL(session(203));
  });

test('the next session opens automatically even if the user taps a tab as the "Up next" dialog opens', async ({
  page,
  visit,
  demo,
}) => {
  findByIdOr404(sessionsOf(demo), 204).end = demo.inMinutes(2);
  await visit(session(204), { as: CAST.maya });
  const notes = page.getByRole('tab', { name: 'Notes' });
  await expect(notes).toBeVisible();
  const settle = await keepNewOverlaysUntappable(page);
  await page.clock.fastForward('01:30');
  const prompt = page.getByRole('dialog', { name: 'Up next...' });
  await fastForwardUntil(page, (expectNow) => expectNow(prompt).toBeFocused());
  await notes.click();
  await settle();
  await expect(notes).toBeFocused();
  await page.clock.fastForward(30_000);
  await expect(page).not.toHaveURL(session(204));
});

test('the "Up next" dialog shows several sessions in a row, and the user opens one of them', async ({
  page,
  visit,
  demo,
}) => {
  findByIdOr404(sessionsOf(demo), 204).end = demo.inMinutes(2);
  for (const id of [206, 207, 209, 210]) findByIdOr404(sessionsOf(demo), id).start = demo.inMinutes(40);
  await visit(session(204), { as: CAST.tom });
  const field = page.getByLabel('Say something...');
  await expect(field).toBeVisible();
  const settle = await keepNewOverlaysUntappable(page);
  await page.clock.fastForward('01:30');

  await fastForwardUntil(page, (expectNow) => expectNow(button(page, 'Backwards')).toBeDisabled());
  await expect(page.getByRole('dialog', { name: 'Up next...' })).toBeFocused();
  // Simulates a tap that was meant for the field, which the dialog now covers.
  await field.click();
  await page.keyboard.type('See you all there');
  await expect(field).toHaveValue('See you all there');
  await settle();
  await button(page, 'Forward').click();
  await expect(button(page, 'Backwards')).toBeEnabled();
  await page.getByRole('button', { name: /Plant a pocket forest/ }).click();
  await expect(page).toHaveURL(session(210));
});

import { devices } from '@playwright/test';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { captionedStreamsOf, liveStreamsOf } from '@sandbox/features/live-streams/records';
import { pendingUploadsOf, videosOf } from '@sandbox/features/videos/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { fastForwardUntil, suspendUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { logIn } from '../support/login-steps';
import { navigateInApp } from '../support/navigation';
import { expectPlaying, mockHostedVideoService } from '../support/player';
import { pullToRefresh } from '../support/pull-to-refresh';

test.use(PHONE);

/** The errors that the player logs if a video fails to load. */
const PLAYER_ERRORS = /^getErrorFromHlsErrorData|^\[mux-player [\d.]+\] MediaError/;

test('streams are grouped by status, refreshed and searched, and a visitor logs in to watch one', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  await visit('/demo/modules/11/live-stream');
  await expect(page.getByRole('main').getByRole('heading', { level: 2 })).toHaveText(['Active (2)', 'Idle (2)']);
  await expectAccessible(page);

  const panel = page.getByRole('listitem').filter({ hasText: 'Open data, closed doors' });
  findByIdOr404(liveStreamsOf(demo), 2).complete = true;
  const release = sandbox.traffic.hold('/live-streams/');
  await pullToRefresh(page);
  await expect.poll(() => sandbox.traffic.requests('/live-streams/')).toHaveLength(2);
  await page.clock.runFor(500);
  await expect(panel.getByRole('button', { name: 'Go to live stream' })).toBeVisible();
  release();
  await expect(panel.getByRole('button', { name: 'Watch replay' })).toBeVisible();
  await expect(panel).not.toContainText('Idle');

  await page.getByRole('searchbox').fill('harpsichord');
  await expect(page.getByText('There are no streams to display')).toBeVisible();
  await page.getByRole('searchbox').fill('STREETS');
  await button(page, 'Go to live stream').click();
  await expect(page.getByText('You need to be logged in to view a stream')).toBeVisible();
  await button(page, 'Login').click();
  await logIn(page, CAST.maya.email);

  await expect(page).toHaveURL('/demo/stream/1');
  await expect(page).toHaveTitle(/Streets for people/);
  await expectPlaying(page);
  await expect(page.locator('mux-player')).toHaveAttribute('stream-type', 'on-demand');
});

test("a picture-in-picture video keeps other pages' streams paused, and reopens its page when its window closes", async ({
  page,
  visit,
}) => {
  await visit('/demo/modules/11/live-stream', { as: CAST.maya });
  await button(page, 'Go to live stream').first().click();
  await expectPlaying(page);
  const address = page.url();
  const media = await page
    .locator('mux-player')
    .evaluateHandle(({ media }: HTMLElement & { media: HTMLVideoElement }) => media);
  await button(page, 'Show in popout').click();
  await expect.poll(() => page.evaluate(() => !!document.pictureInPictureElement)).toBe(true);

  await navigateInApp(page, '/demo/stream/4');
  await expect(page.getByRole('heading', { name: 'The expo floor studio' })).toBeVisible();
  const secondVideo = page.locator('mux-player video');
  await expect.poll(() => secondVideo.evaluate(({ readyState }: HTMLVideoElement) => readyState)).toBeGreaterThan(1);
  expect(await secondVideo.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
  expect(await page.evaluate(() => !!document.pictureInPictureElement)).toBe(true);

  await navigateInApp(page, '/demo/modules/11/live-stream');
  await expect(page.getByRole('searchbox')).toBeVisible();
  const position = () => media.evaluate(({ currentTime }) => currentTime);
  const positionBefore = await position();
  await expect.poll(async () => Math.abs((await position()) - positionBefore)).toBeGreaterThan(1);

  await navigateInApp(page, '/portal');
  await expect(page).toHaveURL(/portal\/list/);
  await page.evaluate(() => document.exitPictureInPicture());
  await expect(page).toHaveURL(address);
  await expect.poll(() => media.evaluate(({ readyState }) => readyState)).toBe(0);
});

test("after a picture-in-picture window has closed, broadcasts start automatically, but replays don't", async ({
  page,
  visit,
  demo,
  expectedErrors,
}) => {
  expectedErrors.push(PLAYER_ERRORS);
  const change = (id: number, fields: object) =>
    demo.publish('livestream.update', Object.assign(findByIdOr404(liveStreamsOf(demo), id), fields));
  const player = page.locator('mux-player');
  const video = page.locator('mux-player video');
  /**
   * Opens another page while the video is in picture-in-picture. When that page has a video, closes the
   * picture-in-picture window.
   */
  const openDuringPip = async (path: string, src: RegExp) => {
    const firstVideo = await video.elementHandle();
    await button(page, 'Show in popout').click();
    await expect.poll(() => page.evaluate(() => !!document.pictureInPictureElement)).toBe(true);
    await navigateInApp(page, path);
    await expect(player).toHaveAttribute('src', src);
    await firstVideo.evaluate((media: HTMLVideoElement) => {
      media.pause();
      return document.exitPictureInPicture();
    });
  };

  findByIdOr404(liveStreamsOf(demo), 4).status = 'idle';
  await visit('/demo/stream/1', { as: CAST.maya });
  await expectPlaying(page);
  await waitForSubscribers(demo);
  await openDuringPip('/demo/stream/4', /live-demo-4/);
  change(4, { status: 'active' });
  await expectPlaying(page);

  // If the user has started the playback with a tap, it continues automatically after a break in the broadcast.
  findByIdOr404(liveStreamsOf(demo), 2).status = 'active';
  await openDuringPip('/demo/stream/2', /live-demo-2/);
  await page.getByRole('button', { name: 'play', exact: true }).first().click();
  await expectPlaying(page);
  change(2, { status: 'idle' });
  await expect.poll(() => video.evaluate(({ duration }: HTMLVideoElement) => duration < Infinity)).toBe(true);
  await video.evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration - 1));
  await expect.poll(() => video.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
  change(2, { status: 'active' });
  await expectPlaying(page);

  await openDuringPip('/demo/modules/2/agenda/session/203', /live-demo-1/);
  change(1, { status: 'idle', complete: true });
  await fastForwardUntil(page, (expectNow) => expectNow(player).toHaveAttribute('src', /replay-demo-1/));
  await expect.poll(() => video.evaluate(({ readyState }: HTMLVideoElement) => readyState)).toBeGreaterThan(1);
  expect(await video.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
});

test('a broadcast plays to its end, and its replay then waits for a tap', async ({ page, visit, demo, sandbox }) => {
  await visit('/demo/stream/1', { as: CAST.maya });
  await expectPlaying(page);
  await waitForSubscribers(demo);
  demo.publish(
    'livestream.update',
    Object.assign(findByIdOr404(liveStreamsOf(demo), 1), { status: 'idle', complete: true }),
  );
  const tokenRequests = () => sandbox.traffic.requests('/get-playback-tokens/');
  await fastForwardUntil(page, (expectNow) => expectNow.poll(tokenRequests).toHaveLength(2));
  await page.waitForLoadState('networkidle');
  const player = page.locator('mux-player');
  await expect(player).toHaveAttribute('src', /live-demo-1/);

  const video = page.locator('mux-player video');
  const isClosed = () => video.evaluate(({ duration }: HTMLVideoElement) => duration < Infinity);
  await expect.poll(isClosed).toBe(true);
  await video.evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration - 1));
  await expect(player).toHaveAttribute('src', /replay-demo-1/);
  const isReady = () =>
    video.evaluate(({ readyState, HAVE_CURRENT_DATA }: HTMLVideoElement) => readyState >= HAVE_CURRENT_DATA);
  await expect.poll(isReady).toBe(true);
  expect(await video.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true);
  await page.getByRole('button', { name: 'play', exact: true }).first().click();
  await expectPlaying(page);
});

test('tapping Play on a paused broadcast that has ended meanwhile plays its replay', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/stream/1', { as: CAST.maya });
  await expectPlaying(page);
  await waitForSubscribers(demo);
  const player = page.locator('mux-player');
  await player.evaluate((player: HTMLMediaElement) => player.pause());
  demo.publish(
    'livestream.update',
    Object.assign(findByIdOr404(liveStreamsOf(demo), 1), { status: 'idle', complete: true }),
  );
  const tokenRequests = () => sandbox.traffic.requests('/get-playback-tokens/');
  await fastForwardUntil(page, (expectNow) => expectNow.poll(tokenRequests).toHaveLength(2));
  await page.waitForLoadState('networkidle');
  await page.clock.fastForward('03:00');
  await expect(player).toHaveAttribute('src', /live-demo-1/);

  await page.getByRole('button', { name: 'play', exact: true }).first().click();
  await expect(player).toHaveAttribute('src', /replay-demo-1/);
  await expectPlaying(page);
});

test('a recording replaces a replay whose tokens and video are rejected', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(PLAYER_ERRORS);
  await mockHostedVideoService(page, sandbox);
  sandbox.traffic.fail('/streams/replay-', { status: 404 });
  await visit('/demo/modules/2/agenda/session/102', { as: CAST.maya });
  await expect(page.getByText('Video does not exist')).toBeVisible();
  const tokens = '/live-streams/3/get-playback-tokens/';
  sandbox.traffic.fail(tokens, { status: 403 });
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(sandbox.traffic.requests(tokens).at(-1)?.status).toBe(403);
  }).toPass();

  Object.assign(findByIdOr404(sessionsOf(demo), 102), { video: videosOf(demo)[0] });
  await suspendUntil(page, demo.inMinutes(60));
  await expectPlaying(page);
});

test('a stream that fails to load plays once the network works again', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/networkError/);
  const endFault = sandbox.traffic.fail('/streams/', { status: 0 });
  await visit('/demo/stream/1', { as: CAST.maya });
  await expect(page.getByText('Reconnecting...')).toBeVisible();
  endFault();
  await page.clock.fastForward(30_000);
  await expectPlaying(page);
});

test('a tap on the player immediately retries a stream that has been rejected for minutes', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(PLAYER_ERRORS, /networkError/);
  const endFault = sandbox.traffic.fail('/streams/', { status: 404 });
  await visit('/demo/stream/1', { as: CAST.maya });
  // After six requests, the next automatic retry is a minute away, so the next request must come from the tap below.
  await expect(async () => {
    await page.clock.fastForward(20_000);
    expect(sandbox.traffic.requests('/streams/')).toHaveLength(6);
  }).toPass();
  await page.clock.runFor(2000);
  endFault();
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 1000);
  const tokenRequests = sandbox.traffic.requests('/get-playback-tokens/').length;
  await page.locator('mux-player').click();
  await expect.poll(() => sandbox.traffic.requests('/get-playback-tokens/')).toHaveLength(tokenRequests + 1);
  await page.clock.resume();
  await expectPlaying(page);
});

for (const { player, userAgent } of [
  { player: 'the player’s own loader', userAgent: undefined },
  { player: 'the browser alone', userAgent: devices['iPhone 15'].userAgent },
])
  test.describe(`with ${player}`, () => {
    test.use({ userAgent });

    test('a stream plays after a 404 response, and fetches new tokens once the old ones have expired', async ({
      page,
      visit,
      demo,
      sandbox,
      expectedErrors,
    }) => {
      expectedErrors.push(PLAYER_ERRORS);
      captionedStreamsOf(demo).add(1);
      await mockHostedVideoService(page, sandbox);
      const endFault = sandbox.traffic.fail('/streams/', { status: 404 });
      await visit('/demo/stream/1', { as: CAST.maya });
      await expect(page.getByText('Video does not exist')).toBeVisible();
      endFault();
      await page.clock.fastForward(5000);
      await expectPlaying(page);
      const captions = await page
        .locator('mux-player video')
        .evaluate(
          ({ textTracks }: HTMLVideoElement) => [...textTracks].filter(({ mode }) => mode === 'showing').length,
        );
      expect(captions).toBe(0);

      sandbox.advanceClock({ hours: 7 });
      await expect(async () => {
        await page.clock.fastForward(5000);
        expect(sandbox.traffic.requests('/get-playback-tokens/')).toHaveLength(2);
      }).toPass();
      await expectPlaying(page);
    });
  });

test('a replay plays until the recording is ready, and fetches new tokens once the old ones have expired', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(PLAYER_ERRORS);
  const [video = null] = videosOf(demo);
  pendingUploadsOf(demo).set(video?.id ?? NaN, { receivedBytes: 0 });
  Object.assign(findByIdOr404(sessionsOf(demo), 102), { video });
  await mockHostedVideoService(page, sandbox);
  const endFault = sandbox.traffic.fail('/streams/', { status: 404 });
  await visit('/demo/modules/2/agenda/session/102', { as: CAST.maya });
  await expect(page.getByText('Video does not exist')).toBeVisible();

  sandbox.advanceClock({ hours: 7 });
  endFault();
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(sandbox.traffic.requests('/live-streams/3/get-playback-tokens/')).toHaveLength(2);
  }).toPass();
  await expectPlaying(page);
});

test('a stream plays from its own URL instead of a playback id, and shows no error before it goes live', async ({
  page,
  visit,
  sandbox,
  demo,
  expectedErrors,
}) => {
  expectedErrors.push(PLAYER_ERRORS);
  await mockHostedVideoService(page, sandbox);
  const stream = findByIdOr404(liveStreamsOf(demo), 4);
  stream.status = 'idle';
  await visit('/demo/stream/4', { as: CAST.maya });
  const player = page.locator('mux-player');
  await expect.poll(() => sandbox.traffic.requests('/streams/').length).toBeGreaterThan(0);
  await expect(player).toHaveAttribute('src', stream.stream_url ?? '');
  await expect(player).not.toHaveAttribute('playback-id');
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Network Error' })).toBeHidden();
  await expect(button(page, 'Show in popout')).toBeVisible();

  stream.status = 'active';
  await page.clock.fastForward(10_000);
  await expectPlaying(page);
});

test('a stream requires a login, even if the last login has expired, and an unknown stream shows a 404 page', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/stream/1');
  await logIn(page, CAST.maya.email);
  await expectPlaying(page);

  sandbox.traffic.fail('/get-playback-tokens/', { status: 401, times: 1 });
  sandbox.traffic.fail('/refresh-token/', { status: 401, times: 1 });
  await navigateInApp(page, '/demo/stream/4');
  await expect(page.getByText('Your current session has expired.')).toBeVisible();
  await logIn(page, CAST.maya.email);
  await expect(page.getByRole('heading', { name: 'The expo floor studio' })).toBeVisible();

  // The app refreshes its token after the first 401 response. The second 401 rejects the new token.
  sandbox.traffic.fail('/get-playback-tokens/', { status: 401, times: 2 });
  await navigateInApp(page, '/demo/stream/1');
  await logIn(page, CAST.maya.email);
  await expectPlaying(page);

  await page.goto('/demo/stream/99');
  await expect(page).toHaveURL('/demo/404');
});

test("an idle stream's page says that the stream is not live, and has no player", async ({ page, visit }) => {
  await visit('/demo/stream/2', { as: CAST.maya });
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();
  await expect(page.locator('mux-player')).toHaveCount(0);
});

test("a stream's page shows changes to the stream, even after a lost connection", async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const stream = findByIdOr404(liveStreamsOf(demo), 2);
  await visit('/demo/stream/2', { as: CAST.maya });
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();
  await waitForSubscribers(demo);
  sandbox.realtime.dropConnections();
  sandbox.advanceClock({ minutes: 3 });
  stream.title = 'A panel that moved';
  const heading = page.getByRole('heading', { name: 'A panel that moved' });
  await fastForwardUntil(page, (expectNow) => expectNow(heading).toBeVisible());

  demo.publish('livestream.update', Object.assign(stream, { status: 'active' }));
  await expect(page.getByText('The live stream is about to start...')).toBeVisible();
  await expectPlaying(page);
  await expect(page.getByText('This stream is not live at the moment')).toBeHidden();
});

test("saving the event's settings updates the stream's title without interrupting playback", async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  await visit('/demo/stream/1', { as: CAST.maya });
  await expectPlaying(page);
  await waitForSubscribers(demo);
  const endFault = sandbox.traffic.fail(/live-streams\/1\/$/);
  demo.publish('app.update');
  const lastStatus = () => sandbox.traffic.requests('/live-streams/1/').at(-1)?.status;
  await fastForwardUntil(page, (expectNow) => expectNow.poll(lastStatus).toBe(500));

  endFault();
  findByIdOr404(liveStreamsOf(demo), 1).title = 'Streets for everyone';
  demo.publish('app.update');
  const heading = page.getByRole('heading', { name: 'Streets for everyone' });
  await fastForwardUntil(page, (expectNow) => expectNow(heading).toBeVisible());
  expect(sandbox.traffic.requests('/get-playback-tokens/')).toHaveLength(1);
});

import { pendingUploadsOf } from '@sandbox/features/videos/records';
import { CAST } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';
import { expectPlaying } from '../support/player';

const PLAY = { name: /Play video A first look at the summit 00:00:12/ };

test('an inline video loads once it is visible, and playing it asks a visitor to log in', async ({
  page,
  visit,
  sandbox,
}) => {
  await page.setViewportSize({ width: 390, height: 500 });
  await visit('/demo');
  await expect(page.locator('pv-video > div')).toBeAttached();
  expect(sandbox.traffic.requests('/videos/')).toEqual([]);

  await page.locator('pv-video').evaluate((video) => video.scrollIntoView());
  await page.getByRole('button', PLAY).click();

  await expect(page.getByText('You must be logged in to watch videos')).toBeVisible();
  expect(sandbox.traffic.requests('/playback-ids/')).toEqual([]);
});

test('"Try again" plays a video that was still being processed, without cookies', async ({ page, visit, demo }) => {
  pendingUploadsOf(demo).set(1, { receivedBytes: 0 });
  await visit('/demo', { as: CAST.maya });
  await page.locator('pv-video').scrollIntoViewIfNeeded();
  await page.getByRole('button', PLAY).click();
  await expect(page.getByText('An error has occurred: Playback ids not found')).toBeVisible();

  pendingUploadsOf(demo).clear();
  await page.getByRole('button', { name: 'Try again' }).click();

  const player = page.locator('mux-player');
  await expectPlaying(page);
  await expect(player).toHaveJSProperty('disableCookies', true);
  await expect(player).toHaveAttribute('metadata-video-title', 'A first look at the summit (1)');

  // Simulates a browser that only allows playback without sound.
  const unmute = page.locator('pv-mux-player > button', { hasText: 'Unmute' });
  await player.evaluate((element: HTMLMediaElement) => {
    element.addEventListener('volumechange', () => element.dispatchEvent(new Event('loadeddata')), { once: true });
    element.muted = true;
  });
  await unmute.click();
  await expect(player).toHaveJSProperty('muted', false);
  await expect(unmute).toBeHidden();

  // A picture-in-picture video must continue after the user has left its page, although the player unloads its video
  // when it is removed from a page.
  const media = await player.evaluateHandle(
    (element: HTMLElement & { media: { nativeEl: HTMLVideoElement } }) => element.media.nativeEl,
  );
  await media.evaluate((element) => element.requestPictureInPicture());
  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(player).not.toBeAttached();
  expect(await media.evaluate((element) => element.readyState)).toBeGreaterThan(0);
  await page.evaluate(() => document.exitPictureInPicture());
  await expect.poll(() => media.evaluate((element) => element.readyState)).toBe(0);
});

import { expect, type Page } from '@playwright/test';
import type { Sandbox } from '@sandbox/server';

/** Waits until the video's position moves on. */
export async function expectPlaying(page: Page): Promise<void> {
  let last = Infinity;
  const movesOn = async () => {
    const { position, isPlaying } = await page
      .locator('mux-player video')
      .evaluate(({ currentTime, paused, readyState, HAVE_FUTURE_DATA }: HTMLVideoElement) => ({
        position: currentTime,
        isPlaying: !paused && readyState >= HAVE_FUTURE_DATA,
      }));
    const hasMoved = isPlaying && position > last;
    last = isPlaying ? position : Infinity;
    return hasMoved;
  };
  await expect.poll(movesOn, { timeout: 30_000 }).toBe(true);
}

/**
 * Makes the player request videos from Mux by playback id, as in a deployment. The sandbox responds to these requests.
 * With the sandbox's own URLs, the player would handle 4xx responses differently.
 */
export async function mockHostedVideoService(page: Page, sandbox: Sandbox): Promise<void> {
  sandbox.config.videoStreamUrl = '';
  await page.route(/^https:\/\/[\w.-]+\.mux\.com\//, async (route, request) => {
    const { hostname, pathname, search } = new URL(request.url());
    if (hostname !== 'stream.mux.com') return route.fulfill({ status: 204 });
    const response = await route
      .fetch({ url: `${sandbox.apiOrigin}/streams${pathname}${search}` })
      .catch(() => undefined);
    return response ? route.fulfill({ response }) : route.abort();
  });
}

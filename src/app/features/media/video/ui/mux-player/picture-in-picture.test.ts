import { expect, it, vi } from 'vitest';
import { PictureInPicture } from './picture-in-picture';

it.each([
  ['on its page', '/demo/stream/1?tab=chat', false, { unloads: 0, moves: [] }],
  ['elsewhere, playing', '/demo/stream/12', false, { unloads: 1, moves: ['/demo/stream/1?tab=notes'] }],
  ['elsewhere, paused', '/demo/modules/2', true, { unloads: 1, moves: [] }],
])('a video outlives its page in its own window, which is then left %s', async (_, url, paused, expected) => {
  const seen = { unloads: 0, moves: [] as string[] };
  const requestPictureInPicture = vi.fn(() => Promise.resolve(media.dispatchEvent(new Event('enterpictureinpicture'))));
  const media: PictureInPicture['media'] = Object.assign(new EventTarget(), {
    paused,
    requestPictureInPicture,
    unload: () => seen.unloads++,
  });
  const navigateByUrl = (to: string) => Promise.resolve(seen.moves.push(to) > 0);
  const pip = new PictureInPicture(media, { url, navigateByUrl }, '/demo/stream/1?tab=notes');

  await pip.enter();
  await pip.enter();
  media.unload();
  expect([requestPictureInPicture.mock.calls.length, seen.unloads]).toEqual([1, 0]);

  media.dispatchEvent(new Event('leavepictureinpicture'));
  await new Promise((resolve) => setTimeout(resolve));
  expect(seen).toEqual(expected);
});

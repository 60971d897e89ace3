import { expect, it, vi } from 'vitest';
import { PictureInPicture } from './picture-in-picture';

it.each([
  ['on its page', '/demo/stream/1?tab=chat', { isConnected: true }, { unloads: 0, moves: [] }],
  ['on its page, opened anew', '/demo/stream/1', {}, { unloads: 1, moves: [] }],
  ['elsewhere, playing', '/demo/stream/12', {}, { unloads: 1, moves: ['/demo/stream/1?tab=notes'] }],
  ['elsewhere, paused', '/demo/modules/2', { paused: true }, { unloads: 1, moves: [] }],
  ['to another video', '/demo/stream/12', { isReplaced: true }, { unloads: 1, moves: [] }],
])('a video outlives its page in its own window, which is then left %s', async (_, url, state, expected) => {
  const { isReplaced = false, ...fields } = state as Record<string, boolean>;
  const seen = { unloads: 0, moves: [] as string[] };
  const requestPictureInPicture = vi.fn(() =>
    Promise.resolve(media.nativeEl.dispatchEvent(new Event('enterpictureinpicture'))),
  );
  const media: PictureInPicture['media'] = {
    nativeEl: new EventTarget(),
    isConnected: false,
    paused: false,
    ...fields,
    requestPictureInPicture,
    unload: () => seen.unloads++,
  };
  vi.spyOn(document, 'pictureInPictureElement', 'get').mockReturnValue(isReplaced ? document.body : null);
  const navigateByUrl = (to: string) => Promise.resolve(seen.moves.push(to) > 0);
  const pip = new PictureInPicture(media, { url, navigateByUrl }, '/demo/stream/1?tab=notes');

  await pip.enter();
  await pip.enter();
  media.unload();
  expect([requestPictureInPicture.mock.calls.length, seen.unloads]).toEqual([1, 0]);

  media.nativeEl.dispatchEvent(new Event('leavepictureinpicture'));
  await new Promise((resolve) => setTimeout(resolve));
  expect(seen).toEqual(expected);
});

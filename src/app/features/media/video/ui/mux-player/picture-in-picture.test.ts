import { Subject } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { PictureInPicture, videoReturnedFromPip } from './picture-in-picture';
import type { PlayerMedia } from './playback-recovery';

const place = { page: '/demo/stream/1', contentId: 1, time: 40 };

afterEach(() => void vi.useRealTimers());

it.each([
  ["on the video's page", '/demo/stream/1?tab=chat', { isConnected: true }, { unloads: 0, moves: [] }],
  ["on the video's page, which was reopened", '/demo/stream/1', {}, { unloads: 1, moves: [], place }],
  ['on another page', '/demo/stream/12', {}, { unloads: 1, moves: ['/demo/stream/1?tab=notes'], place }],
  [
    'on another page in Firefox',
    '/demo/stream/12',
    { isTaken: true },
    { unloads: 1, moves: ['/demo/stream/1?tab=notes'], place },
  ],
  ['on another page, while paused', '/demo/modules/2', { paused: true }, { unloads: 1, moves: [] }],
  ['because another video has entered it', '/demo/stream/12', { isReplaced: true }, { unloads: 1, moves: [] }],
  ['on logout', '/demo/login', { isLoggedOut: true }, { unloads: 1, moves: [] }],
])(
  'a video outlives its page, and continues there or stops when its picture-in-picture window closes %s',
  async (_, url, state, expected) => {
    vi.useFakeTimers();
    videoReturnedFromPip.set(undefined);
    const { isReplaced = false, isLoggedOut = false, isTaken = false, ...fields } = state as Record<string, boolean>;
    const seen = { unloads: 0, moves: [] as string[] };
    const requestPictureInPicture = vi.fn(() =>
      Promise.resolve(media.nativeEl.dispatchEvent(new Event('enterpictureinpicture'))),
    );
    const media = {
      nativeEl: new EventTarget(),
      currentTime: 40,
      duration: 60,
      isConnected: false,
      paused: false,
      ...fields,
      pause: () => (media.paused = true),
      getRootNode: () => ({ host: document.createElement('mux-player') }),
      requestPictureInPicture,
      unload: () => seen.unloads++,
    };
    const leave = () => Promise.resolve(void media.nativeEl.dispatchEvent(new Event('leavepictureinpicture')));
    vi.spyOn(document, 'exitPictureInPicture').mockImplementation(leave);
    const shown = vi.spyOn(document, 'pictureInPictureElement', 'get').mockReturnValue(isTaken ? null : document.body);
    const navigateByUrl = (to: string) => Promise.resolve(seen.moves.push(to) > 0);
    const logout$ = new Subject<void>();
    const pip = new PictureInPicture(media as unknown as PlayerMedia, {
      router: { url, navigateByUrl },
      playbackRoute: '/demo/stream/1?tab=notes',
      contentId: 1,
      logout$,
    });

    await pip.enter();
    await pip.enter();
    media.unload();
    expect([requestPictureInPicture.mock.calls.length, seen.unloads]).toEqual([1, 0]);

    if (isTaken) {
      await leave();
      await vi.runAllTimersAsync();
      expect(seen).toEqual({ unloads: 0, moves: [] });
    }
    if (!isReplaced) shown.mockReturnValue(null);
    if (isLoggedOut) logout$.next();
    else await leave();
    await vi.runAllTimersAsync();
    expect({ ...seen, place: videoReturnedFromPip() }).toEqual({ place: undefined, ...expected });
    expect(logout$.observed).toBe(false);
  },
);

import { Subject, of } from 'rxjs';
import { describe, expect, it } from 'vitest';
import { PlaybackRecovery, type RecoverableMedia } from './playback-recovery';

function watch(fields: Partial<RecoverableMedia>, { hasPicture = true } = {}) {
  const calls: string[] = [];
  const due = new Subject<void>();
  const captions = { kind: 'subtitles', label: 'English', mode: 'showing' } as TextTrack;
  const media = {
    autoplay: true,
    currentTime: 0,
    duration: Infinity,
    muted: false,
    nativeEl: { error: null },
    paused: false,
    playbackRate: 1,
    textTracks: [captions],
    load: () => calls.push('load'),
    pause: () => calls.push('pause'),
    play: () => Promise.resolve(calls.push('play')),
  };
  const player = Object.assign(new EventTarget(), { media: media as unknown as RecoverableMedia });
  const emit = (type: string, detail?: object) => player.dispatchEvent(new CustomEvent(type, { detail }));
  const pauses: number[] = [];
  new PlaybackRecovery(player, {
    nextTry: (failures) => (pauses.push(failures), due),
    renewAddress: () => of(false),
  }).tries$.subscribe();
  Object.assign(media, fields);
  if (hasPicture) emit('loadeddata');
  const shownAtFirst = captions.mode;
  return { calls, captions, due, emit, media, pauses, shownAtFirst };
}

describe('what the player has given up', () => {
  it.each([
    ['a film', { duration: 60, currentTime: 40, muted: true }, { currentTime: 40, muted: true }, ['load', 'play']],
    ['a paused film', { duration: 60, currentTime: 40, paused: true }, { currentTime: 40 }, ['load']],
    ['a broadcast', { currentTime: 40 }, { currentTime: 0 }, ['load', 'play']],
  ])('%s goes on as it was', (_, fields, expected, calls) => {
    const video = watch(fields);
    expect(video.shownAtFirst).toBe('disabled');
    video.captions.mode = 'showing';
    // The browser's error comes first. Then the player pauses and mutes the video, and speaks of it.
    Object.assign(video.media.nativeEl, { error: {} });
    video.emit('error');
    Object.assign(video.media, { muted: true, paused: true });
    video.emit('error', { fatal: true });
    video.emit('error', { fatal: true });
    expect(video.pauses).toEqual([1]);

    video.due.next();
    video.media.currentTime = 0;
    video.emit('loadstart');
    video.emit('loadeddata');
    expect(video.media).toMatchObject({ muted: false, ...expected });
    expect([video.calls, video.captions.mode]).toEqual([calls, 'showing']);
  });

  it('goes on as its viewer has left it meanwhile, where what was fetched before still plays', () => {
    const { calls, due, emit, media } = watch({ duration: 60, currentTime: 40, readyState: 4 });
    emit('error', { fatal: true });
    Object.assign(media, { currentTime: 43, paused: true });
    due.next();
    media.currentTime = 0;
    emit('loadstart');
    expect([media.currentTime, calls]).toEqual([43, ['load']]);
  });

  it('waits for a tap if the broadcast is over by then', () => {
    const { calls, due, emit, media } = watch({});
    emit('error', { fatal: true });
    due.next();
    emit('loadstart');
    media.duration = 60;
    emit('loadeddata');
    expect(calls).toEqual(['load', 'play', 'pause']);
  });

  it('starts by itself if it has failed before', () => {
    const { calls, due, emit } = watch({ paused: true }, { hasPicture: false });
    emit('error', { fatal: true });
    due.next();
    emit('loadstart');
    expect(calls).toEqual(['load', 'play']);
  });

  it.each([
    ['it goes on by itself', { fatal: false }],
    ['its loader asks again', { fatal: true, muxCode: 2412000, data: { details: 'manifestLoadError' } }],
  ])('is left alone if %s', (_, error) => {
    const { emit, pauses } = watch({});
    emit('error', error);
    expect(pauses).toEqual([]);
  });
});

it.each([
  ['a broadcast', Infinity, false, ['load']],
  ['a broadcast in whose recording its viewer has gone back', Infinity, true, []],
  ['a film', 60, false, []],
])('played on from its end, %s of %s s is looked for again or not', (_, duration, hasGoneBack, calls) => {
  const video = watch({ duration });
  Object.assign(video.media, { duration: 60, paused: true });
  video.emit('ended');
  if (hasGoneBack) video.emit('seeking');
  Object.assign(video.media, { paused: false });
  video.emit('seeking');
  video.emit('play');
  expect(video.calls).toEqual(calls);
});

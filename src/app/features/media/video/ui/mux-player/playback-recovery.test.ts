import { map, of, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PlaybackRecovery, type PlayerMedia } from './playback-recovery';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function watch(fields: object, { hasPicture = true, isOver = false, isOnAir = false, captionsPreference = {} } = {}) {
  const calls: string[] = [];
  const due = new Subject<void>();
  const captions = { kind: 'subtitles', label: 'English', mode: 'showing' } as TextTrack;
  const media = {
    HAVE_NOTHING: 0,
    HAVE_CURRENT_DATA: 2,
    HAVE_FUTURE_DATA: 3,
    autoplay: true,
    buffered: { length: 1, end: () => 50 },
    currentTime: 0,
    duration: Infinity,
    error: null as object | null,
    muted: false,
    nativeEl: {},
    paused: false,
    playbackRate: 1,
    readyState: hasPicture ? 4 : 0,
    textTracks: [captions],
    pause: () => calls.push('pause'),
    play: () => {
      media.paused = false;
      return Promise.resolve(calls.push('play'));
    },
    ...fields,
  };
  const player = Object.assign(new EventTarget(), { media: media as unknown as PlayerMedia });
  const emit = (type: string) => player.dispatchEvent(new Event(type));
  const failures: number[] = [];
  new PlaybackRecovery(player, {
    captions: captionsPreference,
    nextAttempt: (count) => (failures.push(count), due.pipe(map(() => false))),
    renew: () => of(undefined),
    reload: () => calls.push('load'),
    end: () => calls.push('end'),
    isOver: () => isOver,
    isOnAir: () => isOnAir,
    startsByItself: () => false,
  }).recovery$.subscribe();
  emit('loadstart');
  // Its viewer may have paused it since.
  Object.assign(media, fields);
  // The browser shows the playlist's captions before the picture.
  vi.advanceTimersByTime(1000);
  if (hasPicture) emit('loadeddata');
  const shownAtFirst = captions.mode;
  calls.length = 0;
  return { calls, captions, due, emit, failures, media, shownAtFirst };
}

const given = { duration: NaN, error: { fatal: true }, readyState: 0 };

it('shows captions as they were left in the video before, and not as another player on the page does', () => {
  const captionsPreference = {};
  const other = watch({}, { captionsPreference });
  const first = watch({}, { captionsPreference });
  first.captions.mode = 'showing';
  vi.advanceTimersByTime(2000);
  expect(other.captions.mode).toBe('disabled');

  watch({ textTracks: [] }, { captionsPreference });
  const live = { kind: 'captions', label: 'English (live)', mode: 'disabled' };
  watch({ textTracks: [live] }, { captionsPreference });
  vi.advanceTimersByTime(2000);
  expect(live.mode).toBe('showing');
  live.mode = 'disabled';
  vi.advanceTimersByTime(2000);
  expect(watch({}, { captionsPreference }).shownAtFirst).toBe('disabled');

  first.emit('loadstart');
  first.captions.mode = 'disabled';
  first.emit('loadeddata');
  expect(first.captions.mode).toBe('showing');
});

describe('what the player has given up', () => {
  it.each([
    ['a film', { duration: 60, currentTime: 40, muted: true }, { currentTime: 40, muted: true }, ['load', 'play']],
    ['a paused film', { duration: 60, currentTime: 40, paused: true }, { currentTime: 40 }, ['load']],
    ['a broadcast', { currentTime: 40 }, { currentTime: 0 }, ['load', 'play']],
  ])('%s goes on as it was', (_, fields, expected, calls) => {
    const video = watch(fields);
    expect(video.shownAtFirst).toBe('disabled');
    video.captions.mode = 'showing';
    vi.advanceTimersByTime(1000);
    // The player pauses and mutes what fails.
    Object.assign(video.media, given, { muted: true, paused: true });
    vi.advanceTimersByTime(3000);
    expect(video.failures).toEqual([1]);

    video.due.next();
    Object.assign(video.media, { duration: Infinity, currentTime: 0, error: null });
    video.emit('loadstart');
    video.emit('loadeddata');
    expect(video.media).toMatchObject({ muted: false, ...expected });
    expect([video.calls, video.captions.mode]).toEqual([calls, 'showing']);
  });

  it('goes on as its viewer has left it meanwhile, where what was fetched before still plays', () => {
    const { calls, due, emit, media } = watch({ duration: 60, currentTime: 40, error: { fatal: true } });
    Object.assign(media, { currentTime: 43, paused: true });
    vi.advanceTimersByTime(1000);
    due.next();
    media.currentTime = 0;
    emit('loadstart');
    expect([media.currentTime, calls]).toEqual([43, ['load']]);
  });

  it('has neither the place nor the speed of the film before, if it is a broadcast', () => {
    const { emit, media } = watch({ duration: 60, currentTime: 40, playbackRate: 1.5 }, { isOnAir: true });
    vi.advanceTimersByTime(1000);
    Object.assign(media, { currentTime: 0, playbackRate: 1 });
    emit('loadstart');
    expect(media).toMatchObject({ currentTime: 0, playbackRate: 1 });
  });

  it.each([
    ['once it is over', true, true],
    ['while the player tries to reconnect', false, false],
  ])('is loaded again without a sound if its viewer has paused it, also %s', (_, isOver, fatal) => {
    const { calls, due, emit, media } = watch({}, { isOver });
    Object.assign(media, { error: { fatal }, paused: true });
    vi.advanceTimersByTime(1000);
    due.next();
    emit('loadstart');
    expect(calls).toEqual(['load']);
  });

  it('is heard as far as it was fetched', () => {
    const { failures, media } = watch({ error: { fatal: true } });
    vi.advanceTimersByTime(5000);
    expect(failures).toEqual([]);
    media.readyState = 2;
    vi.advanceTimersByTime(1000);
    expect(failures).toEqual([1]);
  });

  it('waits for a tap if the broadcast is over by then', () => {
    const { calls, emit, media } = watch({});
    emit('loadstart');
    media.duration = 60;
    emit('loadeddata');
    expect(calls).toEqual(['play', 'pause']);
  });

  it('starts by itself if it has failed before', () => {
    const { calls, due, emit, media } = watch({}, { hasPicture: false });
    Object.assign(media, given, { paused: true });
    vi.advanceTimersByTime(1000);
    due.next();
    emit('loadstart');
    expect(calls).toEqual(['load', 'play']);
  });

  it('starts, though a tap on the failed one came too late and has paused it', () => {
    const { calls, due, emit, media } = watch({}, { hasPicture: false });
    Object.assign(media, given);
    vi.advanceTimersByTime(1000);
    due.next();
    emit('loadstart');
    Object.assign(media, { error: null, paused: true });
    emit('pause');
    emit('loadeddata');
    expect(calls).toEqual(['load', 'play', 'play']);
  });

  it('keeps its sound if the phone refuses every start but by a tap', async () => {
    const refuse = () => Promise.reject(new DOMException('', 'NotAllowedError'));
    const { emit, media } = watch({ play: refuse });
    emit('loadstart');
    await vi.advanceTimersByTimeAsync(0);
    expect(media.muted).toBe(false);
  });

  it.each([
    ['the player goes on by itself', { fatal: false }],
    ['its loader asks again', { fatal: true, muxCode: 2412000, data: { details: 'manifestLoadError' } }],
  ])('is left alone if %s', (_, error) => {
    const { failures } = watch({ ...given, error });
    vi.advanceTimersByTime(60_000);
    expect(failures).toEqual([]);
  });
});

it.each([
  ['the browser alone', {}, false, ['load']],
  ['an encoder that may go on', { _hls: { config: {}, latestLevelDetails: { edge: 50 } } }, false, []],
  ['an encoder that has begun anew', { _hls: { config: {}, latestLevelDetails: { edge: 10 } } }, false, ['load']],
  ['an encoder whose broadcast is over', { _hls: { config: {} } }, true, ['pause', 'end']],
  [
    'a server that is gone with its broadcast',
    { _hls: { config: {} }, error: { fatal: false } },
    true,
    ['pause', 'end'],
  ],
])('nothing comes from %s', (_, fields, isOver, expected) => {
  const { calls, due, media } = watch({ ...fields, currentTime: 50 }, { isOver });
  media.readyState = 2;
  vi.advanceTimersByTime(17_000);
  due.next();
  expect(calls).toEqual(expected);
});

it.each([
  ['a broadcast that has ended', Infinity, ['pause', 'ended'], 0, ['load']],
  ['a broadcast in whose recording its viewer has gone back', Infinity, ['pause', 'ended', 'seeking'], 0, []],
  ['a broadcast after a short pause', Infinity, ['pause'], 110, []],
  ['a broadcast after a long pause', Infinity, ['pause'], 130, ['load']],
  ['a film', 60, ['pause', 'ended'], 130, []],
])('a tap on "Play" looks for %s, or not', (_, duration, events, seconds, calls) => {
  const video = watch({ duration });
  vi.advanceTimersByTime(1000);
  video.media.paused = true;
  events.forEach(video.emit);
  vi.advanceTimersByTime(seconds * 1000);
  video.media.paused = false;
  video.emit('play');
  expect(video.calls).toEqual(calls);
});

import { map, of, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PlaybackRecovery, type PlayerMedia } from './playback-recovery';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function watch(fields: object, { hasData = true, isOver = false, isOnAir = false, captionsPreference = {} } = {}) {
  const calls: string[] = [];
  const retry$ = new Subject<void>();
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
    readyState: hasData ? 4 : 0,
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
    nextAttempt: (count) => (failures.push(count), retry$.pipe(map(() => false))),
    renewTokens: () => of(undefined),
    reload: () => calls.push('load'),
    end: () => calls.push('end'),
    isOver: () => isOver,
    isOnAir: () => isOnAir,
    startsAutomatically: () => false,
  }).recovery$.subscribe();
  emit('loadstart');
  // The viewer may have paused the video since it started.
  Object.assign(media, fields);
  // Before data has loaded, the browser shows the playlist's default captions, which must not count as the viewer's
  // choice.
  vi.advanceTimersByTime(1000);
  if (hasData) emit('loadeddata');
  const initialCaptionsMode = captions.mode;
  calls.length = 0;
  return { calls, captions, retry$, emit, failures, media, initialCaptionsMode };
}

const failedState = { duration: NaN, error: { fatal: true }, readyState: 0 };

it('shows the captions that the viewer selected in the previous video, not those of another player', () => {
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
  expect(watch({}, { captionsPreference }).initialCaptionsMode).toBe('disabled');

  first.emit('loadstart');
  first.captions.mode = 'disabled';
  first.emit('loadeddata');
  expect(first.captions.mode).toBe('showing');
});

describe('a failed video', () => {
  it.each([
    ['a film', { duration: 60, currentTime: 40, muted: true }, { currentTime: 40, muted: true }, ['load', 'play']],
    ['a paused film', { duration: 60, currentTime: 40, paused: true }, { currentTime: 40 }, ['load']],
    ['a broadcast', { currentTime: 40 }, { currentTime: 0 }, ['load', 'play']],
  ])("is reloaded with the viewer's settings: %s", (_, fields, expected, calls) => {
    const video = watch(fields);
    expect(video.initialCaptionsMode).toBe('disabled');
    video.captions.mode = 'showing';
    vi.advanceTimersByTime(1000);
    // The player pauses and mutes a video that fails.
    Object.assign(video.media, failedState, { muted: true, paused: true });
    vi.advanceTimersByTime(3000);
    expect(video.failures).toEqual([1]);

    video.retry$.next();
    Object.assign(video.media, { duration: Infinity, currentTime: 0, error: null });
    video.emit('loadstart');
    video.emit('loadeddata');
    expect(video.media).toMatchObject({ muted: false, ...expected });
    expect([video.calls, video.captions.mode]).toEqual([calls, 'showing']);
  });

  it('keeps the position where the viewer paused the buffered part', () => {
    const { calls, retry$, emit, media } = watch({ duration: 60, currentTime: 40, error: { fatal: true } });
    Object.assign(media, { currentTime: 43, paused: true });
    vi.advanceTimersByTime(1000);
    retry$.next();
    media.currentTime = 0;
    emit('loadstart');
    expect([media.currentTime, calls]).toEqual([43, ['load']]);
  });

  it('resets the position and the speed if it is replaced by a broadcast', () => {
    const { emit, media } = watch({ duration: 60, currentTime: 40, playbackRate: 1.5 }, { isOnAir: true });
    vi.advanceTimersByTime(1000);
    Object.assign(media, { currentTime: 0, playbackRate: 1 });
    emit('loadstart');
    expect(media).toMatchObject({ currentTime: 0, playbackRate: 1 });
  });

  it.each([
    ['after the end of the broadcast', true, true],
    ['while the player reconnects', false, false],
  ])('stays paused after a reload if the viewer paused it %s', (_, isOver, fatal) => {
    const { calls, retry$, emit, media } = watch({}, { isOver });
    Object.assign(media, { error: { fatal }, paused: true });
    vi.advanceTimersByTime(1000);
    retry$.next();
    emit('loadstart');
    expect(calls).toEqual(['load']);
  });

  it('plays the buffered part before it is reloaded', () => {
    const { failures, media } = watch({ error: { fatal: true } });
    vi.advanceTimersByTime(5000);
    expect(failures).toEqual([]);
    media.readyState = 2;
    vi.advanceTimersByTime(1000);
    expect(failures).toEqual([1]);
  });

  it('waits for a tap if the broadcast has become a replay', () => {
    const { calls, emit, media } = watch({});
    emit('loadstart');
    media.duration = 60;
    emit('loadeddata');
    expect(calls).toEqual(['play', 'pause']);
  });

  it('starts after the reload if it has never played', () => {
    const { calls, retry$, emit, media } = watch({}, { hasData: false });
    Object.assign(media, failedState, { paused: true });
    vi.advanceTimersByTime(1000);
    retry$.next();
    emit('loadstart');
    expect(calls).toEqual(['load', 'play']);
  });

  it('starts after the reload even if a late tap has paused it', () => {
    const { calls, retry$, emit, media } = watch({}, { hasData: false });
    Object.assign(media, failedState);
    vi.advanceTimersByTime(1000);
    retry$.next();
    emit('loadstart');
    Object.assign(media, { error: null, paused: true });
    emit('pause');
    emit('loadeddata');
    expect(calls).toEqual(['load', 'play', 'play']);
  });

  it("isn't muted if the phone blocks both attempts to start it", async () => {
    const refuse = () => Promise.reject(new DOMException('', 'NotAllowedError'));
    const { emit, media } = watch({ play: refuse });
    emit('loadstart');
    await vi.advanceTimersByTimeAsync(0);
    expect(media.muted).toBe(false);
  });

  it.each([
    ['the player recovers automatically', { fatal: false }],
    ["the player's loader retries", { fatal: true, muxCode: 2412000, data: { details: 'manifestLoadError' } }],
  ])("isn't reloaded while %s", (_, error) => {
    const { failures } = watch({ ...failedState, error });
    vi.advanceTimersByTime(60_000);
    expect(failures).toEqual([]);
  });
});

it.each([
  ['reloads native playback', {}, false, ['load']],
  ['waits for an encoder that may continue', { _hls: { config: {}, latestLevelDetails: { edge: 50 } } }, false, []],
  [
    'reloads after the encoder has restarted',
    { _hls: { config: {}, latestLevelDetails: { edge: 10 } } },
    false,
    ['load'],
  ],
  ['ends a broadcast that is over', { _hls: { config: {} } }, true, ['pause', 'end']],
  [
    'ends a broadcast that is over and whose server is gone',
    { _hls: { config: {} }, error: { fatal: false } },
    true,
    ['pause', 'end'],
  ],
])('without new data, %s', (_, fields, isOver, expected) => {
  const { calls, retry$, media } = watch({ ...fields, currentTime: 50 }, { isOver });
  media.readyState = 2;
  vi.advanceTimersByTime(17_000);
  retry$.next();
  expect(calls).toEqual(expected);
});

it.each([
  ['reloads a broadcast that has ended', Infinity, ['pause', 'ended'], 0, ['load']],
  ['continues an ended broadcast after the viewer has jumped back', Infinity, ['pause', 'ended', 'seeking'], 0, []],
  ['continues a broadcast after a short pause', Infinity, ['pause'], 110, []],
  ['reloads a broadcast after a long pause', Infinity, ['pause'], 130, ['load']],
  ['replays a film without a reload', 60, ['pause', 'ended'], 130, []],
])('a tap on "Play" %s', (_, duration, events, seconds, calls) => {
  const video = watch({ duration });
  vi.advanceTimersByTime(1000);
  video.media.paused = true;
  events.forEach(video.emit);
  vi.advanceTimersByTime(seconds * 1000);
  video.media.paused = false;
  video.emit('play');
  expect(video.calls).toEqual(calls);
});

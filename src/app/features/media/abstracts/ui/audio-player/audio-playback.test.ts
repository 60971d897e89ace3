import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AudioErrorEnum, AudioPlayback } from './audio-playback';

class FakeAudio extends EventTarget {
  duration = 201;
  currentTime = 0;
  paused = true;
  error: { code: number } | null = null;
  removeAttribute = vi.fn();

  play() {
    this.paused = false;
    this.dispatchEvent(new Event('playing'));
    return Promise.resolve();
  }

  pause() {
    this.paused = true;
  }

  load() {
    Object.assign(this, { error: null, currentTime: 0, paused: true });
  }

  fail(code: number) {
    this.error = { code };
    this.dispatchEvent(new Event('error'));
  }
}

function setUp() {
  const audio = new FakeAudio();
  const toasts: string[] = [];
  const playback = new AudioPlayback(audio as unknown as HTMLAudioElement, (message) => toasts.push(message));
  return { audio, toasts, playback };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('plays from the position where the user drops the knob, including the start', () => {
  const { audio, playback } = setUp();
  expect(playback.duration()).toBeUndefined();
  playback.playPause();
  playback.stop();
  playback.seekProgressDrop(50);
  expect([playback.position(), audio.paused]).toEqual([101, false]);
  playback.seekProgressDrop(0);
  expect(playback.position()).toBe(0);
});

it('resumes after each of four failures, and gives up at the fifth', () => {
  const { audio, toasts, playback } = setUp();
  playback.playPause();
  audio.currentTime = 30;
  vi.advanceTimersByTime(1000);
  for (const code of [2, 2, 3, 3]) {
    audio.fail(code);
    vi.advanceTimersByTime(1);
    expect([audio.currentTime, audio.paused, playback.hasGivenUp()]).toEqual([30, false, false]);
  }
  audio.fail(AudioErrorEnum.UnknownDecodingError);
  expect([playback.hasGivenUp(), vi.getTimerCount()]).toEqual([true, 0]);
  expect(toasts).toEqual(Array(3).fill('AUDIO_DECODING_REFRESH'));
});

it('stops with an error on an unsupported file, and never plays after release()', () => {
  const { audio, toasts, playback } = setUp();
  playback.playPause();
  audio.fail(AudioErrorEnum.MediaNotSuitable);
  expect([toasts, playback.isPlaying(), playback.hasGivenUp()]).toEqual([['AUDIO_PLAYER_ERROR'], false, false]);

  audio.fail(AudioErrorEnum.NetworkErrorInterupt);
  playback.release();
  vi.advanceTimersByTime(1000);
  expect(audio.paused).toBe(true);
});

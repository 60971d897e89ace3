import { signal } from '@angular/core';

export const AudioErrorEnum = {
  UserFetchAborted: 1,
  NetworkErrorInterupt: 2,
  UnknownDecodingError: 3,
  MediaNotSuitable: 4,
} as const;

const MAX_RELOADS = 4;
const UPDATE_INTERVAL_MS = 1000;

/** Plays one audio file and tracks its position. After a failure, reloads the file, up to `MAX_RELOADS` times. */
export class AudioPlayback {
  readonly isPlaying = signal(false);
  readonly volume = signal(0.5);
  /** Seconds. `undefined` before the first play. */
  readonly duration = signal<number | undefined>(undefined);
  /** Whole seconds. `undefined` while stopped. */
  readonly position = signal<number | undefined>(undefined);
  readonly hasGivenUp = signal(false);

  private readonly listenerController = new AbortController();
  private reloadCount = 0;
  private resumeAt = 0;
  private updateInterval?: ReturnType<typeof setInterval>;
  private deferredPlay?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly audio: HTMLAudioElement,
    private readonly showError: (message: string) => void,
  ) {
    const options = { signal: this.listenerController.signal };
    audio.volume = this.volume();
    audio.addEventListener('playing', () => this.onPlaying(), options);
    audio.addEventListener('ended', () => this.stop(), options);
    audio.addEventListener('error', () => this.loadError(audio.error?.code), options);
  }

  playPause(): void {
    if (this.audio.paused) {
      this.play();
    } else {
      this.audio.pause();
      this.isPlaying.set(false);
    }
  }

  stop(): void {
    this.halt();
    this.resumeAt = 0;
    this.audio.currentTime = 0;
    this.position.set(undefined);
  }

  seekStartedDrag(): void {
    this.audio.pause();
  }

  seekProgressDrop(percent: number): void {
    this.resumeAt = 0;
    this.audio.currentTime = Math.round(((this.duration() ?? 0) * percent) / 100);
    this.play();
  }

  updateVolume(volume: number): void {
    this.audio.volume = volume;
    this.volume.set(volume);
  }

  /** Stops permanently, and cancels the download. */
  release(): void {
    this.listenerController.abort();
    this.halt();
    this.audio.removeAttribute('src');
    this.audio.load();
  }

  private play(): void {
    // After an error, the audio element must be reloaded before it can play.
    if (this.audio.error) this.audio.load();
    this.audio.play().catch((error: unknown) => this.playbackError(error));
    this.isPlaying.set(true);
    this.update();
    this.updateInterval ??= setInterval(() => this.update(), UPDATE_INTERVAL_MS);
  }

  private halt(): void {
    clearTimeout(this.deferredPlay);
    clearInterval(this.updateInterval);
    this.updateInterval = undefined;
    this.audio.pause();
    this.isPlaying.set(false);
  }

  private onPlaying(): void {
    if (this.resumeAt) this.audio.currentTime = this.resumeAt;
    this.resumeAt = 0;
    this.update();
  }

  private update(): void {
    const { duration, currentTime } = this.audio;
    if (Number.isFinite(duration) && duration > 0) this.duration.set(duration);
    this.position.set(this.resumeAt || Math.round(currentTime));
  }

  private loadError(code: number | undefined): void {
    if (code === AudioErrorEnum.NetworkErrorInterupt) {
      this.reload();
    } else if (code === AudioErrorEnum.UnknownDecodingError) {
      this.reload();
      this.showError('AUDIO_DECODING_REFRESH');
    } else if (code === AudioErrorEnum.MediaNotSuitable) {
      this.showError('AUDIO_PLAYER_ERROR');
      this.stop();
    }
  }

  private playbackError(error: unknown): void {
    // An `AbortError` isn't a failure: it only means that a pause has interrupted the start of the playback.
    // `loadError` handles `NotSupportedError`.
    if (error instanceof DOMException && ['AbortError', 'NotSupportedError'].includes(error.name)) return;
    if (!this.listenerController.signal.aborted) this.reload();
  }

  private reload(): void {
    if (this.reloadCount++ >= MAX_RELOADS) {
      this.hasGivenUp.set(true);
      this.release();
      return;
    }
    this.halt();
    this.resumeAt = this.position() ?? 0;
    this.audio.load();
    this.deferredPlay = setTimeout(() => this.play());
  }
}

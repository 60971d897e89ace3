import { Service } from '@angular/core';
import { noop } from 'rxjs';
import { withTabLock } from '../storage/with-tab-lock';

/** How long a hidden tab waits, so that a visible tab plays the sound. Browsers might not play it in a hidden tab. */
const HIDDEN_TAB_DELAY_MS = 200;
/** A tab that had to wait longer than this for the lock stays silent, because another tab has played the sound. */
const MAX_DELAY_MS = 1500;
/**
 * Replaces `MAX_DELAY_MS` for a looped sound. Longer, so that another tab can continue if the ringing tab is closed.
 */
const MAX_LOOP_DELAY_MS = 30_000;
/**
 * How long the playing tab keeps the lock. Tabs may get the same message more than a second apart, and the later tab
 * must still wait longer than `MAX_DELAY_MS`, so that it stays silent.
 */
const MIN_LOCK_MS = 3000;

export interface Sound {
  /** From 0 to 1. */
  volume: number;
  loop: boolean;
  play(): void;
  stop(): void;
}

@Service()
export class SoundFactoryService {
  /** If several tabs play the sound simultaneously, only one is heard. */
  createSound({ src }: { src: string }): Sound {
    const audio = Object.assign(new Audio(), { preload: 'none', src });
    // Loads the sound on the first tap. Otherwise, Safari would play it only in response to a tap.
    document.addEventListener('click', () => audio.paused && audio.load(), { once: true, capture: true });
    const locks = navigator.locks as LockManager | undefined;
    let releaseLock = noop;
    let requestedAt = 0;
    return {
      volume: 1,
      loop: false,
      play() {
        const ownRequestAt = (requestedAt = Date.now());
        const maxDelayMs = this.loop ? MAX_LOOP_DELAY_MS : MAX_DELAY_MS;
        const isLate = () => requestedAt !== ownRequestAt || Date.now() - ownRequestAt > maxDelayMs;
        const playNow = async () => {
          if (isLate()) return;
          Object.assign(audio, { volume: this.volume, loop: this.loop, currentTime: 0 });
          await audio.play();
          await new Promise<void>((resolve) => {
            releaseLock = resolve;
            if (!this.loop) setTimeout(resolve, MIN_LOCK_MS);
          });
        };
        const playInOneTab = async () => {
          if (!locks) return playNow();
          if (document.hidden) await new Promise((resolve) => setTimeout(resolve, HIDDEN_TAB_DELAY_MS));
          return withTabLock(locks, src, playNow);
        };
        // Only logs the failure. Browsers reject sounds in a tab that the user hasn't clicked yet, but the next waiting
        // tab then plays the sound, and the alert, chat message or call is visible anyway.
        playInOneTab().catch((reason: unknown) => console.debug(`${src} was not played.`, reason));
      },
      stop() {
        requestedAt = 0;
        audio.pause();
        releaseLock();
      },
    };
  }

  /** For a long recording, which plays while it loads. The caller controls and releases it. */
  createStreamedSound(src: string): HTMLAudioElement {
    return Object.assign(new Audio(), { preload: 'auto', src });
  }
}

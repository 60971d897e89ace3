import { Service } from '@angular/core';
import { noop } from 'rxjs';
import { withTabLock } from '../storage/with-tab-lock';

/**
 * Browsers may keep a tab that is out of sight from sounding. So one on show goes first. The others' timers run only once
 * a second.
 */
const HEAD_START_MS = 200;
/** Whoever has waited longer than this comes after a tab that has sounded. */
const LATEST_START_MS = 1500;
/** If the tab that rings is closed, another rings on. Whoever has waited longer than this would ring beside it. */
const LATEST_RING_MS = 30_000;
/** The tabs may hear of the same thing more than a second apart. The last must still wait for too long. */
const TURN_MS = 3000;

export interface Sound {
  /** From 0 to 1. */
  volume: number;
  loop: boolean;
  play(): void;
  stop(): void;
}

/** The one place that knows how sounds are played. */
@Service()
export class SoundFactoryService {
  /** Of all the tabs that are asked to play it at once, one does. */
  createSound({ src }: { src: string }): Sound {
    const audio = Object.assign(new Audio(), { preload: 'none', src });
    // Safari plays what no tap has asked for only if the sound was loaded inside an earlier tap.
    document.addEventListener('click', () => audio.paused && audio.load(), { once: true, capture: true });
    const locks = navigator.locks as LockManager | undefined;
    let endTurn = noop;
    let asked = 0;
    return {
      volume: 1,
      loop: false,
      play() {
        const since = (asked = Date.now());
        const patience = this.loop ? LATEST_RING_MS : LATEST_START_MS;
        const isLate = () => asked !== since || Date.now() - since > patience;
        const sound = async () => {
          if (isLate()) return;
          Object.assign(audio, { volume: this.volume, loop: this.loop, currentTime: 0 });
          await audio.play();
          await new Promise<void>((resolve) => {
            endTurn = resolve;
            if (!this.loop) setTimeout(resolve, TURN_MS);
          });
        };
        const soundInTurn = async () => {
          if (!locks) return sound();
          if (document.hidden) await new Promise((resolve) => setTimeout(resolve, HEAD_START_MS));
          return withTabLock(locks, src, sound);
        };
        // Before the first tap browsers refuse it, and the next tab tries. What it announces is on screen anyway.
        soundInTurn().catch((reason: unknown) => console.debug(`${src} was not played.`, reason));
      },
      stop() {
        asked = 0;
        audio.pause();
        endTurn();
      },
    };
  }

  /** For a long recording, which plays while it loads. The caller drives it, listens to it and releases it. */
  createStreamedSound(src: string): HTMLAudioElement {
    return Object.assign(new Audio(), { preload: 'auto', src });
  }
}

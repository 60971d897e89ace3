import { Service } from '@angular/core';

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
  createSound({ src }: { src: string }): Sound {
    const audio = Object.assign(new Audio(), { preload: 'none', src });
    // Safari plays what no tap has asked for only if the sound was loaded inside an earlier tap.
    document.addEventListener('click', () => audio.paused && audio.load(), { once: true, capture: true });
    return {
      volume: 1,
      loop: false,
      play() {
        Object.assign(audio, { volume: this.volume, loop: this.loop, currentTime: 0 });
        // Before the first tap browsers refuse it; what it announces is on screen anyway.
        audio.play().catch((reason: unknown) => console.debug(`${src} was not played.`, reason));
      },
      stop: () => audio.pause(),
    };
  }

  /** For a long recording, which plays while it loads. The caller drives it, listens to it and releases it. */
  createStreamedSound(src: string): HTMLAudioElement {
    return Object.assign(new Audio(), { preload: 'auto', src });
  }
}

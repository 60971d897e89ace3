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
    const audio = new Audio(src);
    return {
      volume: 1,
      loop: false,
      play() {
        Object.assign(audio, { volume: this.volume, loop: this.loop, currentTime: 0 });
        // Browsers refuse sound until the user has touched the page; what it announces is on screen anyway.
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

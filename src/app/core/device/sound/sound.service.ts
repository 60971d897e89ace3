import { inject, Service } from '@angular/core';
import { SoundFactoryService, type Sound } from './sound-factory.service';

export const SoundName = {
  incomingAlert: 'incoming-alert',
  incomingChat: 'incoming-chat',
  incomingCall: 'incoming-call',
} as const;
export type SoundName = (typeof SoundName)[keyof typeof SoundName];

/** Holds one sound for each name, so all callers share its volume and `loop`. */
@Service()
export class SoundService {
  private readonly soundFactory = inject(SoundFactoryService);
  /** Creates all sounds immediately, because the first tap loads only existing sounds. */
  private readonly sounds = Object.fromEntries(
    Object.values(SoundName).map((name) => [name, this.soundFactory.createSound({ src: `assets/sounds/${name}.mp3` })]),
  ) as Record<SoundName, Sound>;

  get(name: SoundName, volume?: number): Sound {
    const sound = this.sounds[name];
    if (volume !== undefined) sound.volume = volume;
    return sound;
  }

  play(name: SoundName, volume?: number): Sound {
    const sound = this.get(name, volume);
    sound.play();
    return sound;
  }

  stop(name: SoundName, volume?: number): Sound {
    const sound = this.get(name, volume);
    sound.stop();
    return sound;
  }
}

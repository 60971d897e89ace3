import { inject, Service } from '@angular/core';
import { SoundFactoryService, type Sound } from './sound-factory.service';

export const SoundName = {
  incomingAlert: 'incoming-alert',
  incomingChat: 'incoming-chat',
  incomingCall: 'incoming-call',
} as const;
export type SoundName = (typeof SoundName)[keyof typeof SoundName];

/** Keeps one sound a name, so callers share its volume and its `loop`. */
@Service()
export class SoundService {
  private readonly factory = inject(SoundFactoryService);
  private readonly sounds = new Map<SoundName, Sound>();

  constructor() {
    // All sounds are made now, since the first tap readies only those that are there.
    for (const name of Object.values(SoundName)) this.get(name);
  }

  get(name: SoundName, volume?: number): Sound {
    const sound = this.sounds.get(name) ?? this.factory.createSound({ src: `assets/sounds/${name}.mp3` });
    this.sounds.set(name, sound);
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

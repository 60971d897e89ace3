import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AudioPlayback } from './audio-playback';

@Component({
  selector: 'pv-volume-popover',
  imports: [TranslatePipe],
  template: `
    <input
      #slider
      type="range"
      max="1"
      step="0.1"
      [attr.aria-label]="'AUDIO_PLAYER_VOLUME' | translate"
      [value]="playback().volume()"
      (input)="playback().updateVolume(slider.valueAsNumber)"
    />
  `,
  styles: `
    @use 'colours';

    input {
      display: block;
      inline-size: 160px;
      block-size: var(--pv-touch-target);
      margin: var(--pv-space-1) var(--pv-space-4);
      accent-color: colours.on-card(primary);
    }
  `,
})
export class VolumePopoverComponent {
  readonly playback = input.required<AudioPlayback>();
}

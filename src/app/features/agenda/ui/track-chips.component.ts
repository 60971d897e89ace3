import { Component, input } from '@angular/core';
import { chipColours } from '../data/session-colours';
import type { Track } from '../data/session.model';

@Component({
  selector: 'pv-track-chips',
  template: `
    @for (track of tracks(); track $index) {
      <span class="chip pv-truncate" [class]="'track-chip-' + track.id" [style]="chipColours(track.bg_colour)">
        {{ track.name }}
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 6px;
      min-inline-size: 0;
    }

    .chip {
      max-inline-size: 100%;
      padding: 2px var(--pv-space-2);
      border-radius: var(--pv-radius-round);
      background: color-mix(in srgb, currentColor 10%, transparent);
      font-size: var(--pv-font-caption);
      font-weight: var(--pv-weight-medium);
      white-space: var(--chip-wrap, nowrap);
    }
  `,
})
export class TrackChipsComponent {
  readonly tracks = input.required<readonly Track[]>();

  protected readonly chipColours = chipColours;
}

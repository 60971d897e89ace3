import { Component, input } from '@angular/core';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

@Component({
  selector: 'pv-session-cover',
  imports: [ImageDimensionsPipe, UnlessBrokenPipe],
  template: `
    @if (session().cover_toggle === 'cover_colour') {
      <div [style.background-color]="session().cover_colour"></div>
    } @else if (
      session().cover_toggle === 'cover_image' && (session().cover_image | imageDimensions: 1800 : 600 | unlessBroken);
      as src
    ) {
      <img alt="" [src]="src" />
    }
  `,
  styles: `
    :host {
      display: block;
      max-inline-size: 1600px;
      margin-inline: auto;
    }

    div {
      block-size: 56px;
    }

    img {
      display: block;
      inline-size: 100%;
      aspect-ratio: 3 / 1;
      object-fit: cover;
    }
  `,
})
export class SessionCoverComponent {
  readonly session = input.required<SessionRecord>();
}

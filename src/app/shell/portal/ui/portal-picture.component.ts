import { Component, input } from '@angular/core';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

/** An event's picture, or a glyph in its place. The parent gives it its shape. */
@Component({
  selector: 'pv-portal-picture',
  imports: [UnlessBrokenPipe],
  template: `
    @if (src() | unlessBroken; as src) {
      <img class="pv-fill" alt="" loading="lazy" [src]="src" />
    } @else {
      <span class="material-icons" aria-hidden="true">{{ glyph() }}</span>
    }
  `,
  styles: `
    @use 'colours';

    :host {
      position: relative;
      display: grid;
      flex: none;
      place-items: center;
      overflow: hidden;
      background: var(--pv-selected-background);
      color: colours.on-card(primary);
    }

    .material-icons {
      font-size: var(--glyph-size, 64px);
    }
  `,
})
export class PortalPictureComponent {
  readonly src = input<string | null>();
  readonly glyph = input.required<string>();
}

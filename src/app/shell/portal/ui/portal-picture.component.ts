import { Component, input } from '@angular/core';
import { UnlessLostPipe } from '@shared/pipes/unless-lost.pipe';

/** An event's picture, or a glyph in its place. The parent gives it its shape. */
@Component({
  selector: 'pv-portal-picture',
  imports: [UnlessLostPipe],
  template: `
    @if (src() | unlessLost; as src) {
      <img class="pv-fill" alt="" loading="lazy" [src]="src" />
    } @else {
      <span class="material-icons" aria-hidden="true">{{ glyph() }}</span>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      flex: none;
      place-items: center;
      overflow: hidden;
      background: var(--pv-selected-background);
      color: var(--pv-primary-on-card, var(--pv-primary-color));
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

import { Component, input } from '@angular/core';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';

/** An event's image, or else an icon. The parent's styles set its size. */
@Component({
  selector: 'pv-portal-image',
  imports: [UnlessBrokenPipe],
  template: `
    @if (src() | unlessBroken; as src) {
      <img class="pv-fill" alt="" loading="lazy" [src]="src" />
    } @else {
      <span class="material-icons" aria-hidden="true">{{ fallbackIcon() }}</span>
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
export class PortalImageComponent {
  readonly src = input<string | null>();
  readonly fallbackIcon = input.required<string>();
}

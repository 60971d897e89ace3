import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A section of a session's content, such as its speakers. A line separates it from the previous section. */
@Component({
  selector: 'pv-session-content-section',
  imports: [TranslatePipe],
  template: `
    @if (header(); as header) {
      <h2>{{ header | translate }}</h2>
    }
    <ng-content />
  `,
  styles: `
    @use 'colours';

    :host {
      display: block;
      padding: var(--session-content-padding, var(--pv-space-8));
    }

    :host(:not(:first-of-type)) {
      border-block-start: 1px solid var(--pv-divider-color);
    }

    h2 {
      margin-block-end: var(--pv-space-5);
      text-align: center;

      &::after {
        content: '';
        display: block;
        inline-size: var(--pv-space-8);
        block-size: 3px;
        margin: var(--pv-space-2) auto 0;
        border-radius: var(--pv-radius-round);
        background: colours.on-card(accent);
      }
    }
  `,
})
export class SessionContentSectionComponent {
  /** A translation key or plain text. */
  readonly header = input<string>();
}

import { Component } from '@angular/core';
import { injectText } from '@core/app/i18n/text';

/** An icon next to a message that takes longer than usual to send. */
@Component({
  selector: 'pv-sending-icon',
  template: '<span class="material-icons" aria-hidden="true">schedule</span>',
  styles: `
    :host {
      display: flex;
      align-self: center;
      color: var(--pv-muted-text-color);
    }

    span {
      font-size: 16px;
    }
  `,
  host: {
    class: 'pv-on-background pv-delay-fade-in',
    role: 'img',
    '[attr.aria-label]': 'label',
  },
})
export class SendingIconComponent {
  protected readonly label = injectText()('SENDING');
}

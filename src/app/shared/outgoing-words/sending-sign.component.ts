import { Component, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** Stands beside a message that is on its way for longer than usual. */
@Component({
  selector: 'pv-sending-sign',
  template: 'schedule',
  styles: `
    :host(.material-icons) {
      align-self: center;
      color: var(--pv-muted-text-color);
      font-size: 16px;
    }
  `,
  host: {
    class: 'material-icons pv-on-background pv-delay-fade-in',
    role: 'img',
    '[attr.aria-label]': 'label',
  },
})
export class SendingSignComponent {
  protected readonly label = inject(TranslateService).instant('SENDING') as string;
}

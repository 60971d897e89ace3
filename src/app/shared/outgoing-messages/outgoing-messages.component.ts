import { Component, input } from '@angular/core';
import type { OutgoingMessage } from '@core/data/drafts/outgoing-message';
import { SendingIconComponent } from './sending-icon.component';

/** Lists the messages that the server hasn't confirmed yet, so that the user doesn't send them again. */
@Component({
  selector: 'pv-outgoing-messages',
  imports: [SendingIconComponent],
  template: `
    @for (message of messages(); track message.id) {
      <p>
        <span dir="auto">{{ message.text }}</span>
        <pv-sending-icon />
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      justify-content: space-between;
      gap: var(--pv-space-3);
      margin: 0;
      padding-block: var(--pv-space-2);
      color: var(--pv-muted-text-color);
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class OutgoingMessagesComponent {
  readonly messages = input.required<readonly OutgoingMessage[]>();
}

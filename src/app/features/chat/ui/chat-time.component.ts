import { Component, input } from '@angular/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';

/** Shows when a chat's last message was sent: the day, and below it the time. */
@Component({
  selector: 'pv-chat-time',
  imports: [DateFormatPipe],
  template: `
    <span>{{ created() | dateFormat: { day: 'numeric', month: 'short' } }}</span>
    <span>{{ created() | dateFormat: 'time' }}</span>
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      gap: 2px;
      color: var(--pv-muted-text-color);
      font-size: var(--pv-font-caption);
      justify-items: end;
    }

    span {
      unicode-bidi: plaintext;
    }
  `,
})
export class ChatTimeComponent {
  readonly created = input.required<string>();
}

import { Component, inject, input } from '@angular/core';
import { parseId } from '@core/api/http/api-path';
import { ChatPopupService } from '../data/chat-popup.service';
import { ChatV1DetailComponent } from '../ui/chat-v1-detail/chat-v1-detail.component';
import { ChatV2DetailComponent } from '../ui/chat-v2-detail/chat-v2-detail.component';

@Component({
  selector: 'pv-chat-page',
  imports: [ChatV1DetailComponent, ChatV2DetailComponent],
  template: `
    @if (useV2) {
      <pv-chat-v2-detail displayHeader [chatId]="chatId()" />
    } @else {
      <pv-chat-v1-detail [chatId]="chatId()" />
    }
  `,
  styles: `
    :host {
      container-type: inline-size;
    }
  `,
})
export class ChatPageComponent {
  /** From the URL. An invalid id becomes `NaN`. The chat then fails to load, and the not-found page opens. */
  readonly chatId = input.required({ transform: (text: string) => parseId(text) ?? NaN });

  protected readonly useV2 = inject(ChatPopupService).useV2();
}

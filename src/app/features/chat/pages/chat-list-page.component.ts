import { Component, inject } from '@angular/core';
import { ChatPopupService } from '../data/chat-popup.service';
import { ChatV1ListComponent } from '../ui/chat-v1-list.component';
import { ChatV2ListComponent } from '../ui/chat-v2-list/chat-v2-list.component';

@Component({
  selector: 'pv-chat-list-page',
  imports: [ChatV1ListComponent, ChatV2ListComponent],
  template: `
    @if (useV2) {
      <pv-chat-v2-list />
    } @else {
      <pv-chat-v1-list />
    }
  `,
})
export class ChatListPageComponent {
  protected readonly useV2 = inject(ChatPopupService).useV2();
}

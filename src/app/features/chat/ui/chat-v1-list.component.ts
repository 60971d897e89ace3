import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { ChatList } from './chat-list';
import { ChatListItemComponent } from './chat-list-item/chat-list-item.component';

@Component({
  selector: 'pv-chat-v1-list',
  imports: [ChatListItemComponent, IonContent, LoadStateComponent, PageComponent, SearchBarComponent],
  template: `
    @let view = list.view();
    <pv-page>
      <pv-search-bar [search]="list.search" />
      <ion-content>
        <pv-load-state
          class="pv-column"
          emptyMessage="CHAT_NO_CHATS"
          [status]="view.status"
          [empty]="!view.rows.length"
        >
          <ul class="pv-stack">
            @for (chat of view.rows; track chat.id) {
              <li [attr.data-row]="chat.id">
                <pv-chat-list-item class="pv-card" [chat]="chat" (clicked)="list.goToChat(chat.id)" />
              </li>
            }
          </ul>
        </pv-load-state>
      </ion-content>
    </pv-page>
  `,
  styles: `
    :host {
      --pv-no-data-padding: 0;
      --pv-stack-gap: var(--pv-space-2);

      display: contents;
    }
  `,
})
export class ChatV1ListComponent {
  protected readonly list = new ChatList();
}

import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { ChatRow } from '../../data/chat-rules';
import type { ChatPeer } from '../../data/chat.model';
import { ChatTimeComponent } from '../chat-time/chat-time.component';

const DELETED_PEER: ChatPeer = { id: -99999, first_name: 'Deleted', last_name: 'User' };

@Component({
  selector: 'pv-chat-list-item',
  imports: [ChatTimeComponent, PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './chat-list-item.component.html',
  styleUrl: './chat-list-item.component.scss',
})
export class ChatListItemComponent {
  readonly chat = input.required<ChatRow>();
  readonly chosen = output();

  protected readonly peer = computed(() => this.chat().peer ?? DELETED_PEER);
}

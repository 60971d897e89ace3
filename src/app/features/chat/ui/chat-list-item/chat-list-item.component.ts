import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { ChatRow } from '../../data/chat-rules';
import { ChatTimeComponent } from '../chat-time.component';

@Component({
  selector: 'pv-chat-list-item',
  imports: [ChatTimeComponent, PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './chat-list-item.component.html',
  styleUrl: './chat-list-item.component.scss',
})
export class ChatListItemComponent {
  readonly chat = input.required<ChatRow>();
  readonly clicked = output();
}

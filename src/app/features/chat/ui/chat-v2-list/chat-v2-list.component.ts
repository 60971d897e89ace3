import { Component } from '@angular/core';
import { OnlineStatusComponent } from '@features/people/ui/online-status/online-status.component';
import { TranslatePipe } from '@ngx-translate/core';
import { IfAuthenticatedDirective } from '@shared/directives/if-authenticated.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { ChatList } from '../chat-list';
import { ChatTimeComponent } from '../chat-time.component';

@Component({
  selector: 'pv-chat-v2-list',
  imports: [
    ChatTimeComponent,
    IfAuthenticatedDirective,
    LoadStateComponent,
    OnlineStatusComponent,
    PersonIconComponent,
    PersonNameComponent,
    SearchBarComponent,
    TranslatePipe,
  ],
  templateUrl: './chat-v2-list.component.html',
  styleUrl: './chat-v2-list.component.scss',
})
export class ChatV2ListComponent {
  protected readonly list = new ChatList();
}

import { booleanAttribute, Component, input } from '@angular/core';
import { PersonHeaderComponent } from '@features/people/ui/person-header/person-header.component';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { AutoScrollBottomComponent } from '@shared/scrolling/auto-scroll-bottom/auto-scroll-bottom.component';
import { ChatComposerComponent } from '../chat-composer/chat-composer.component';
import { ChatDetail } from '../chat-detail';
import { ChatV2MessageComponent } from '../chat-v2-message/chat-v2-message.component';

@Component({
  selector: 'pv-chat-v2-detail',
  imports: [
    AutoScrollBottomComponent,
    ChatComposerComponent,
    ChatV2MessageComponent,
    DateFormatPipe,
    LoadingSpinnerComponent,
    PersonHeaderComponent,
  ],
  templateUrl: './chat-v2-detail.component.html',
  styleUrl: './chat-v2-detail.component.scss',
})
export class ChatV2DetailComponent {
  readonly chatId = input.required<number>();
  readonly displayHeader = input(false, { transform: booleanAttribute });

  protected readonly detail = new ChatDetail(this.chatId);
}

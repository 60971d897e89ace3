import { Component, input } from '@angular/core';
import { PersonHeaderComponent } from '@features/people/ui/person-header/person-header.component';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { AutoScrollBottomComponent } from '@shared/scrolling/auto-scroll-bottom/auto-scroll-bottom.component';
import { ChatComposerComponent } from '../chat-composer/chat-composer.component';
import { ChatDetail } from '../chat-detail';
import { ChatMessageComponent } from '../chat-message/chat-message.component';

@Component({
  selector: 'pv-chat-v1-detail',
  imports: [
    AutoScrollBottomComponent,
    ChatComposerComponent,
    ChatMessageComponent,
    DateFormatPipe,
    LoadingSpinnerComponent,
    PersonHeaderComponent,
  ],
  templateUrl: './chat-v1-detail.component.html',
  styleUrl: './chat-v1-detail.component.scss',
  host: { '[class]': '"pv-chat-page-" + chatId()' },
})
export class ChatV1DetailComponent {
  readonly chatId = input.required<number>();

  protected readonly detail = new ChatDetail(this.chatId);
}

import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { SendingIconComponent } from '@shared/outgoing-messages/sending-icon.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { PersonPopoverDirective } from '@shared/person-popover/person-popover.directive';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { isSubsequent, isTimeBreak } from '../../data/chat-rules';
import { containsOnlyEmojis } from '../../data/contains-only-emojis';
import type { SessionChatMessage } from '../../data/session-chat.model';

@Component({
  selector: 'pv-chat-tab-message',
  imports: [
    CompileHtmlDirective,
    DateFormatPipe,
    PersonIconComponent,
    PersonNameComponent,
    PersonPopoverDirective,
    SendingIconComponent,
    TranslatePipe,
  ],
  templateUrl: './chat-tab-message.component.html',
  styleUrl: './chat-tab-message.component.scss',
  host: { class: 'pv-fade-in', '[class.subsequent]': 'isSubsequent()' },
})
export class ChatTabMessageComponent {
  readonly message = input.required<SessionChatMessage>();
  readonly previousMessage = input<SessionChatMessage>();
  readonly canDelete = input(false);
  readonly isPending = input(false);

  readonly moreClicked = output<Event>();
  /** The author's id. */
  readonly personClicked = output<number>();

  protected readonly isEmojiOnly = computed(() => containsOnlyEmojis(this.message().message));
  protected readonly isSubsequent = computed(() => isSubsequent(this.message(), this.previousMessage()));
  protected readonly isTimeBreak = computed(() => isTimeBreak(this.message(), this.previousMessage()));
}

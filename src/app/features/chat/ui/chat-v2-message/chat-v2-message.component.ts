import { booleanAttribute, Component, computed, input } from '@angular/core';
import { detectNumbers } from '@core/content/html/detect-links';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { SendingSignComponent } from '@shared/outgoing-words/sending-sign.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

@Component({
  selector: 'pv-chat-v2-message',
  imports: [PersonIconComponent, SendingSignComponent, TranslatePipe],
  template: `
    <div
      role="group"
      [class.sent-by-peer]="sentByPeer()"
      [attr.aria-label]="'CHAT_MESSAGE_ARIA_LABEL' | translate: user() ?? {}"
    >
      @if (sentByPeer()) {
        <pv-person-icon size="small" [person]="user()" />
      }
      @if (isPending()) {
        <pv-sending-icon />
      }
      <p>
        @for (piece of pieces(); track $index) {
          <span [attr.dir]="piece.dir">{{ piece.text }}</span>
        }
      </p>
    </div>
  `,
  styleUrl: './chat-v2-message.component.scss',
})
export class ChatV2MessageComponent {
  readonly user = input.required<PersonIdentity | null | undefined>();
  readonly message = input.required<string>();
  readonly sentByPeer = input.required<boolean>();
  readonly isPending = input(false, { transform: booleanAttribute });

  protected readonly pieces = computed(() => detectNumbers(this.message()));
}

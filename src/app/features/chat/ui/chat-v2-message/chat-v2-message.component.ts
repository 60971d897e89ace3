import { booleanAttribute, Component, computed, input } from '@angular/core';
import { detectPhoneNumbers } from '@core/content/html/detect-links';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { SendingIconComponent } from '@shared/outgoing-messages/sending-icon.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

@Component({
  selector: 'pv-chat-v2-message',
  imports: [PersonIconComponent, SendingIconComponent, TranslatePipe],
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

  protected readonly pieces = computed(() => detectPhoneNumbers(this.message()));
}

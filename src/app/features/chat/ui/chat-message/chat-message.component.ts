import { booleanAttribute, Component, computed, input } from '@angular/core';
import { detectLinks } from '@core/content/html/detect-links';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { SendingIconComponent } from '@shared/outgoing-messages/sending-icon.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';

/** A speech bubble next to its author. Shows the text without markup, but turns URLs into links. */
@Component({
  selector: 'pv-chat-message',
  imports: [PersonIconComponent, SendingIconComponent, TranslatePipe],
  template: `
    <div
      role="group"
      [class]="sentByPeer() ? 'sent-by-peer' : 'sent-by-you'"
      [attr.aria-label]="'CHAT_MESSAGE_ARIA_LABEL' | translate: user() ?? {}"
    >
      <pv-person-icon size="small" [person]="user()" />
      <p>
        @for (piece of pieces(); track $index) {
          @if (piece.href) {
            <a target="_blank" rel="noopener" [href]="piece.href">{{ piece.text }}</a>
          } @else {
            <span [attr.dir]="piece.dir">{{ piece.text }}</span>
          }
        }
      </p>
      @if (isPending()) {
        <pv-sending-icon />
      }
    </div>
  `,
  styleUrl: './chat-message.component.scss',
})
export class ChatMessageComponent {
  readonly user = input.required<PersonIdentity | null | undefined>();
  readonly message = input.required<string>();
  readonly sentByPeer = input.required<boolean>();
  readonly isPending = input(false, { transform: booleanAttribute });

  protected readonly pieces = computed(() => detectLinks(this.message()));
}

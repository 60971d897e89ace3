import { afterRenderEffect, Component, computed, ElementRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { isFieldFocused } from '@core/interaction/is-keyboard-in-use';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { PersonActionService } from '@features/people/data/person-action.service';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { ChatFacadeService } from '../../data/chat-facade.service';
import { otherPeer } from '../../data/chat-rules';
import { ChatPopupActions } from '../../data/chat.actions';
import { CHAT_PLACE } from '../chat-place.token';
import { ChatV2DetailComponent } from '../chat-v2-detail/chat-v2-detail.component';
import { ChatV2ListComponent } from '../chat-v2-list/chat-v2-list.component';

/** A small window over the page. Takes the focus when it opens a chat or the list, but never traps the focus. */
@Component({
  selector: 'pv-chat-popup',
  imports: [
    ChatV2DetailComponent,
    ChatV2ListComponent,
    PersonIconComponent,
    PersonNameComponent,
    RouterLink,
    TranslatePipe,
  ],
  providers: [{ provide: CHAT_PLACE, useValue: 'popup' }],
  templateUrl: './chat-popup.component.html',
  styleUrl: './chat-popup.component.scss',
  host: { class: 'chat-popup-popover' },
})
export class ChatPopupComponent {
  private readonly appName = injectAppName();
  private readonly facade = inject(ChatFacadeService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly opener = document.activeElement;
  private readonly chats = toSignal(this.facade.getChats(), { requireSync: true });
  private readonly details = toSignal(this.facade.getDetails(), { requireSync: true });
  private readonly me = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  private readonly popup = toSignal(this.facade.getPopup(), { requireSync: true });

  protected readonly personActions = inject(PersonActionService);
  protected readonly chatId = computed(() => (this.popup().view === 'detail' ? this.popup().chatId : undefined));
  protected readonly peer = computed(() => {
    const detail = this.details().popup;
    return detail?.chatId === this.chatId() ? detail?.peer : undefined;
  });
  /**
   * The other person. Taken from the list of chats while the chat is loading, so that the user already sees the name.
   */
  protected readonly headerPerson = computed(() => {
    const chat = this.chats().find(({ id }) => id === this.chatId());
    return this.peer() ?? (chat && otherPeer(chat, this.me()?.id));
  });
  protected readonly personLink = computed(() => ['/', this.appName(), ROUTE_PATHS.person, this.headerPerson()?.id]);
  protected readonly allowedActions = this.personActions.getAllowedActions(this.peer);

  constructor() {
    afterRenderEffect(() => {
      const target = this.host.querySelector<HTMLElement>(this.chatId() ? 'textarea' : 'section');
      // Doesn't take the focus from a user who is typing on the page, because the popup may open late on a slow
      // connection.
      if (!isFieldFocused() || this.host.matches(':focus-within')) target?.focus();
    });
  }

  restoreFocus(): void {
    if (this.host.matches(':focus-within') && this.opener instanceof HTMLElement) this.opener.focus();
  }

  protected back(): void {
    this.facade.dispatch(ChatPopupActions.enterList());
  }

  protected close(): void {
    this.facade.dispatch(ChatPopupActions.close());
  }
}

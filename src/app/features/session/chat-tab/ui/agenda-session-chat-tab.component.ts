import { Component, computed, DestroyRef, inject, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { AutoScrollBottomComponent } from '@shared/scrolling/auto-scroll-bottom/auto-scroll-bottom.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { filter, finalize } from 'rxjs';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { mergeMessages, timeOf } from '../data/chat-rules';
import { AgendaSessionChatTabActions } from '../data/session-chat.actions';
import type { SessionChatMessage } from '../data/session-chat.model';
import { sessionChatTabFeature } from '../data/session-chat.reducer';
import { ChatTabInputComponent } from './chat-tab-input/chat-tab-input.component';
import { ChatTabMessageComponent } from './chat-tab-message/chat-tab-message.component';

/** The number of messages that are rendered at first, and that are added when the user scrolls to the top. */
const ROWS_AT_A_TIME = 60;

@Component({
  selector: 'pv-agenda-session-chat-tab',
  imports: [
    AutoScrollBottomComponent,
    ChatTabInputComponent,
    ChatTabMessageComponent,
    LoadingSpinnerComponent,
    LoadStateComponent,
    ScrollLoaderComponent,
    TranslatePipe,
  ],
  templateUrl: './agenda-session-chat-tab.component.html',
  styleUrl: './agenda-session-chat-tab.component.scss',
})
export class AgendaSessionChatTabComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(OverlayService);
  private readonly store = inject(Store);
  private readonly list = viewChild(AutoScrollBottomComponent);
  private readonly messages = this.store.selectSignal(sessionChatTabFeature.selectMessages);
  private readonly session = toSignal(inject(AgendaSessionFacadeService).getSessionSession());
  private readonly unannouncedMessages = this.store.selectSignal(sessionChatTabFeature.selectUnannounced);
  private readonly firstPageFailed = this.store.selectSignal(sessionChatTabFeature.selectFirstPageFailed);
  private readonly showsOlder = this.store.selectSignal(sessionChatTabFeature.selectPrevious);

  protected readonly isMenuOpen = signal(false);
  protected readonly chat = this.store.selectSignal(sessionChatTabFeature.selectSessionChatTabState);
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());

  /**
   * The time of the oldest rendered message. A chat may have thousands of messages, so the oldest ones are removed from
   * the page in batches while the newest are visible. While the user reads older messages, none are removed.
   */
  private readonly renderedFrom = linkedSignal<SessionChatMessage[], number>({
    source: this.messages,
    computation: (messages, before) => {
      const isAtNewest = untracked(() => !this.chat().previous && (this.list()?.isAtBottom() ?? true));
      const timeOfLast = (count: number) => timeOf(messages.at(-count));
      if (!isAtNewest) return before?.value ?? 0;
      return before && before.value >= timeOfLast(2 * ROWS_AT_A_TIME) ? before.value : timeOfLast(ROWS_AT_A_TIME);
    },
  });

  protected readonly unrenderedCount = computed(() => {
    const from = this.renderedFrom();
    return this.messages().findLastIndex((message) => timeOf(message) < from) + 1;
  });

  protected readonly rows = computed(() => {
    const renderedMessages = this.messages().slice(this.unrenderedCount());
    // The user's unpublished messages belong after the newest messages. So they are hidden while the chat shows older
    // messages, or if the newest messages failed to load.
    if (this.showsOlder() || this.firstPageFailed()) return renderedMessages;
    const own = this.unannouncedMessages().filter(({ sessionId }) => sessionId === this.session()?.id);
    return mergeMessages(
      renderedMessages,
      own.map(({ message }) => message),
    );
  });

  protected readonly inFlight = computed(() => {
    const sending = this.unannouncedMessages().filter(({ stored }) => !stored);
    return new Set(sending.map(({ message }) => message.uuid));
  });

  constructor() {
    if (this.chat().firstPageFailed) this.store.dispatch(AgendaSessionChatTabActions.fetchInitialMessages());
  }

  protected onLoadNext(): void {
    const unrendered = this.unrenderedCount();
    this.renderedFrom.set(timeOf(this.messages()[unrendered - ROWS_AT_A_TIME]));
    if (unrendered === 0) this.store.dispatch(AgendaSessionChatTabActions.loadNext());
  }

  protected onLoadPrevious(): void {
    this.store.dispatch(AgendaSessionChatTabActions.loadPrevious());
  }

  protected onScrollToBottomClicked(): void {
    if (this.chat().previous) this.store.dispatch(AgendaSessionChatTabActions.jumpToLatest());
  }

  protected onPersonClicked(personId: number): void {
    this.store.dispatch(AgendaSessionChatTabActions.clickPerson({ personId }));
  }

  protected onMoreClicked(event: Event, messageUuid: string): void {
    this.isMenuOpen.set(true);
    this.overlays
      .openPopover({
        component: () =>
          import('./chat-tab-message/chat-tab-message-popover.component').then((m) => m.ChatTabMessagePopoverComponent),
        label: 'SHARED_OPTIONS',
        cssClass: 'pv-popover-fit',
        event,
      })
      .pipe(
        finalize(() => this.isMenuOpen.set(false)),
        filter((action) => action === 'delete'),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.store.dispatch(AgendaSessionChatTabActions.deleteMessage({ messageUuid })));
  }
}

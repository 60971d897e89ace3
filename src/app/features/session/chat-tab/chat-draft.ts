import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, Validators } from '@angular/forms';
import { Actions, ofType } from '@ngrx/effects';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';
import { AgendaSessionFacadeService } from '../data/agenda-session-facade.service';
import { escapeOtherTags } from './chat-rules';
import { AgendaSessionChatTabActions, AgendaSessionChatTabApiActions } from './session-chat.actions';
import { CHAT_MESSAGE_LIMIT } from './session-chat.model';

/** The message being written. It outlives the chat pane, which a change of tab or a turn of the screen removes. */
@Injectable()
export class ChatDraft {
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly session = toSignal(this.facade.getSessionSession());
  private readonly taggedData = new Set<TaggedPerson>();

  readonly messageControl = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, Validators.maxLength(CHAT_MESSAGE_LIMIT)],
  });

  constructor() {
    inject(Actions)
      .pipe(ofType(AgendaSessionChatTabApiActions.archiveMessageFailure), takeUntilDestroyed())
      .subscribe(({ sessionId, typed }) => {
        if (sessionId === this.session()?.id && !this.messageControl.value) this.messageControl.setValue(typed);
      });
  }

  tag(people: readonly TaggedPerson[]): void {
    for (const person of people) this.taggedData.add(person);
  }

  /** An emoji with no text before it is a message of its own. */
  addEmoji(emoji: string): void {
    const text = this.messageControl.value;
    this.messageControl.setValue(!text || text.endsWith(' ') ? text + emoji : `${text} ${emoji}`);
    if (!text) this.send();
  }

  send(): void {
    const session = this.session();
    if (!session || this.messageControl.invalid) return;
    const typed = this.messageControl.value;
    this.messageControl.reset();
    const message = escapeOtherTags(transformDataToHtml(typed, [...this.taggedData]));
    this.facade.dispatch(AgendaSessionChatTabActions.sendMessage({ session, message, typed }));
  }
}

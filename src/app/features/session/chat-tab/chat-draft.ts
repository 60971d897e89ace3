import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, Validators } from '@angular/forms';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { randomUuid } from '@core/native/random-uuid';
import { Actions, ofType } from '@ngrx/effects';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';
import { filter } from 'rxjs';
import { AgendaSessionFacadeService } from '../data/agenda-session-facade.service';
import { escapeOtherTags } from './chat-rules';
import { AgendaSessionChatTabActions, AgendaSessionChatTabApiActions } from './session-chat.actions';
import { CHAT_MESSAGE_LIMIT } from './session-chat.model';
import { UnsentChatService } from './unsent-chat.service';

/** The message being written. Its text outlives the field, which a change of tab or of session removes. */
@Injectable()
export class ChatDraft {
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  private readonly session = toSignal(this.facade.getSessionSession());
  private readonly unsent = inject(UnsentChatService);
  private readonly sessionId = this.session()?.id ?? NaN;

  readonly messageControl = new FormControl(this.unsent.textOf(this.sessionId), {
    nonNullable: true,
    validators: [Validators.required, Validators.maxLength(CHAT_MESSAGE_LIMIT)],
  });

  constructor() {
    this.messageControl.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((text) => this.unsent.keepText(this.sessionId, text));
    inject(Actions)
      .pipe(
        ofType(AgendaSessionChatTabApiActions.archiveMessageFailure),
        filter(({ sessionId }) => sessionId === this.sessionId),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.messageControl.setValue(this.unsent.textOf(this.sessionId)));
  }

  tag(people: readonly TaggedPerson[]): void {
    this.unsent.keepPeople(this.sessionId, people);
  }

  /** An emoji with no text before it is a message of its own. */
  addEmoji(emoji: string): void {
    const text = this.messageControl.value;
    this.messageControl.setValue(!text || text.endsWith(' ') ? text + emoji : `${text} ${emoji}`);
    if (!text) this.send();
  }

  send(): void {
    const [session, author] = [this.session(), this.person()];
    if (!session || !author || this.messageControl.invalid) return;
    const typed = this.messageControl.value;
    this.messageControl.setValue('');
    const uuid = randomUuid();
    const message = {
      id: uuid,
      uuid,
      author,
      message: escapeOtherTags(transformDataToHtml(typed, this.unsent.peopleOf(session.id))),
      time: new Date().toISOString(),
      highlighted: session.speakers.some(({ id }) => id === author.id),
    };
    this.facade.dispatch(AgendaSessionChatTabActions.sendMessage({ session, message, typed }));
  }
}

import { inject, Injectable } from '@angular/core';
import { FormControl, Validators } from '@angular/forms';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { Store } from '@ngrx/store';
import { transformDataToHtml, type TaggedPerson } from '@shared/tagging/mentions';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { sessionPageFeature } from '../../data/session-page.reducer';
import { escapeUnsupportedTags } from './chat-rules';
import { injectSessionChatDrafts } from './session-chat-drafts';
import { AgendaSessionChatTabActions } from './session-chat.actions';
import { CHAT_MESSAGE_LIMIT } from './session-chat.model';

/** The draft of a chat message. Opening another tab or session removes the text field, but keeps the draft. */
@Injectable()
export class ChatDraft {
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly session = inject(Store).selectSignal(sessionPageFeature.selectSession);
  private readonly drafts = injectSessionChatDrafts();
  private readonly sessionId = this.session()?.id ?? NaN;

  readonly messageControl = new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, Validators.maxLength(CHAT_MESSAGE_LIMIT)],
  });

  constructor() {
    this.drafts.bindControl(this.messageControl, () => this.sessionId);
  }

  tag(people: readonly TaggedPerson[]): void {
    this.drafts.mention(this.sessionId, people);
  }

  /** Adds an emoji to the text. If there is no text, sends the emoji immediately. */
  addEmoji(emoji: string): void {
    const text = this.messageControl.value;
    this.messageControl.setValue(!text || text.endsWith(' ') ? text + emoji : `${text} ${emoji}`);
    if (text) return;
    this.send();
    // Resets the field, because `bindControl` doesn't notice a change: the draft was empty before the emoji, and is
    // empty again after sending.
    this.messageControl.setValue(this.drafts.textOf(this.sessionId));
  }

  send(): void {
    const session = this.session();
    const author = this.person();
    if (!session || !author || this.messageControl.invalid) return;
    for (const { id, text } of this.drafts.startSending(session.id)) {
      const message = {
        id,
        uuid: id,
        author,
        message: escapeUnsupportedTags(transformDataToHtml(text, this.drafts.peopleOf(session.id))),
        time: new Date().toISOString(),
        highlighted: session.speakers.some((speaker) => speaker.id === author.id),
      };
      this.facade.dispatch(AgendaSessionChatTabActions.sendMessage({ session, message }));
    }
  }
}

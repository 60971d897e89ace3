import { computed, effect, inject, Service, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { FormControl } from '@angular/forms';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { randomUuid } from '@core/util/text/random-uuid';
import { tap, type Observable } from 'rxjs';
import { ReliableSender } from '../writing/reliable-sender.service';
import { DraftStore } from './draft-store.service';
import { injectDrafts } from './drafts';
import { matchStoredMessages, type OutgoingMessage } from './outgoing-message';

type MentionedPerson = Pick<PersonInline, 'id' | 'first_name' | 'last_name'>;

interface MessageDraft {
  typed: string;
  /** The people selected for a mention. */
  people: readonly MentionedPerson[];
  outgoing: readonly OutgoingMessage[];
}

const EMPTY_DRAFT: MessageDraft = { typed: '', people: [], outgoing: [] };

const lines = (...texts: string[]) => texts.filter(Boolean).join('\n');

/**
 * The ids of messages in flight. Excludes messages that were sent before a reload, because their responses can't
 * arrive.
 */
@Service()
class InFlightMessages {
  private readonly drafts = inject(DraftStore);
  readonly ids = signal<readonly string[]>([]);

  constructor() {
    inject(AuthenticationFacadeService)
      .loginEnded$.pipe(takeUntilDestroyed())
      .subscribe(() => this.ids.set([]));
  }

  add(sent: string): void {
    this.ids.update((ids) => [...ids, sent]);
    this.drafts.renderImmediately();
  }

  remove(settled: string): void {
    this.ids.update((ids) => ids.filter((id) => id !== settled));
    this.drafts.renderImmediately();
  }
}

/**
 * Drafts of messages that are sent one after the other, such as in chats or comments. If a message is neither pending
 * nor stored, its text returns to the field, above the text that the user has typed since.
 */
class MessageDrafts<Id extends string | number> {
  private readonly inFlightMessages = inject(InFlightMessages);
  private readonly reliableSender = inject(ReliableSender);
  private readonly drafts;

  constructor(place: string) {
    this.drafts = injectDrafts<MessageDraft, Id>(place);
  }

  textOf(record: Id): string {
    return lines(this.returnedText(record), this.find(record).typed);
  }

  peopleOf(record: Id): readonly MentionedPerson[] {
    return this.find(record).people;
  }

  /** Returns the messages in flight, in the order in which they were sent. */
  inFlight(record: Id): OutgoingMessage[] {
    return this.find(record).outgoing.filter(({ id }) => this.inFlightMessages.ids().includes(id));
  }

  failedMessages(record: Id): OutgoingMessage[] {
    return this.find(record).outgoing.filter(({ id }) => !this.inFlightMessages.ids().includes(id));
  }

  setText(record: Id, text: string): void {
    if (text === this.textOf(record)) return;
    const returned = this.returnedText(record);
    // As long as the field begins with the text of failed messages, that text still belongs to them, so that
    // `removeStored` can remove it. Once the user edits it, everything in the field is new text.
    if (returned && (text === returned || text.startsWith(`${returned}\n`)))
      this.update(record, { typed: text.slice(returned.length + 1) });
    else this.update(record, { typed: text, outgoing: this.inFlight(record) });
  }

  /** Call when the field switches to another record. Moves the typed text there, unless that record has a draft. */
  moveText(from: Id, to: Id): void {
    const { typed, people } = this.find(from);
    if (!typed || this.textOf(to)) return;
    this.update(to, { typed, people });
    this.update(from, { typed: '' });
  }

  mention(record: Id, people: readonly MentionedPerson[]): void {
    this.update(record, { people: [...new Set([...this.peopleOf(record), ...people])] });
  }

  /**
   * Empties the field, and returns its content as messages to send. A failed message, whose text was put back into the
   * field, keeps its id, because the server may still store it. On a double tap, the second call returns no messages.
   */
  startSending(record: Id, after = 0): readonly OutgoingMessage[] {
    const { typed } = this.find(record);
    const messages = [
      ...this.failedMessages(record),
      ...(typed.trim() ? [{ id: randomUuid(), text: typed, after }] : []),
    ];
    if (messages.length > 0) this.update(record, { typed: '', outgoing: [...this.inFlight(record), ...messages] });
    for (const { id } of messages) this.inFlightMessages.add(id);
    return messages;
  }

  /**
   * Sends a message that `startSending` has returned. If the request fails, the message's text returns to the field.
   */
  deliver<Stored extends { id: string | number } | null>(
    record: Id,
    { id }: OutgoingMessage,
    send$: Observable<Stored>,
    findStored$: Observable<Stored | undefined>,
  ): Observable<Stored> {
    return this.reliableSender.send(id, send$, findStored$).pipe(
      tap({
        next: (stored) => this.onStored(record, id, Number(stored?.id) || 0),
        error: () => this.inFlightMessages.remove(id),
      }),
    );
  }

  /**
   * Call when the server has stored a message. Messages that were sent later have higher ids, so `removeStored` looks
   * for them only among the ids above `storedId`.
   */
  onStored(record: Id, sentId: string, storedId = 0): void {
    const { outgoing } = this.find(record);
    const position = outgoing.findIndex(({ id }) => id === sentId);
    const others = outgoing.filter(({ id }) => id !== sentId);
    this.update(record, {
      outgoing: others.map((other, index) =>
        index < position ? other : { ...other, after: Math.max(other.after, storedId) },
      ),
    });
    this.inFlightMessages.remove(sentId);
  }

  /** Finds the stored copy of a pending message among `mine`, the user's stored messages. */
  findCopy<Stored extends { id: number; text: string }>(
    record: Id,
    { id }: OutgoingMessage,
    mine: readonly Stored[],
    toStored?: (text: string) => string,
  ): Stored | undefined {
    return matchStoredMessages(this.find(record).outgoing, mine, toStored).get(id);
  }

  /**
   * Removes the text of failed messages from the field if the server has stored them after all. For example, the app
   * may have been closed before the response arrived. `mine` are the user's stored messages.
   */
  removeStored(record: Id, mine: readonly { id: number; text: string }[], toStored?: (text: string) => string): void {
    for (const [id, stored] of matchStoredMessages(this.failedMessages(record), mine, toStored))
      this.onStored(record, id, stored.id);
  }

  /** Keeps a form control and its draft in sync until the component is destroyed. */
  bindControl(control: FormControl<string>, record: () => Id): void {
    // A computed signal, so that the effect runs only if the draft's text changes. Otherwise, the effect could remove
    // an empty line that the user has just typed, because `textOf` omits empty lines after the text of a failed
    // message.
    const text = computed(() => this.textOf(record()));
    effect(() => {
      const shown = text();
      untracked(() => {
        if (shown !== control.value) control.setValue(shown);
      });
    });
    control.valueChanges.pipe(takeUntilDestroyed()).subscribe((text) => this.setText(record(), text));
  }

  private returnedText(record: Id): string {
    return lines(...this.failedMessages(record).map(({ text }) => text));
  }

  private find(record: Id): MessageDraft {
    return this.drafts.get(record) ?? EMPTY_DRAFT;
  }

  private update(record: Id, change: Partial<MessageDraft>): void {
    this.drafts.set(record, { ...this.find(record), ...change }, EMPTY_DRAFT);
  }
}

export function injectMessageDrafts<Id extends string | number = number>(place: string): MessageDrafts<Id> {
  return new MessageDrafts<Id>(place);
}

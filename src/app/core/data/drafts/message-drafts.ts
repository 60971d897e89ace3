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

type Mentioned = Pick<PersonInline, 'id' | 'first_name' | 'last_name'>;

interface MessageDraft {
  typed: string;
  /** Those picked for a mention. */
  people: readonly Mentioned[];
  outgoing: readonly OutgoingMessage[];
}

const EMPTY_DRAFT: MessageDraft = { typed: '', people: [], outgoing: [] };

const lines = (...texts: string[]) => texts.filter(Boolean).join('\n');

/** Which messages this document is sending. A former one may have left others, of which nobody knows how they ended. */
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
 * The fields of one place from which texts are sent one after the other, such as chats or comments. What is not on its
 * way any more and was not taken is in the field again, before what has been typed since.
 */
class MessageDrafts<Id extends string | number> {
  private readonly sending = inject(InFlightMessages);
  private readonly reliableSender = inject(ReliableSender);
  private readonly drafts;

  constructor(place: string) {
    this.drafts = injectDrafts<MessageDraft, Id>(place);
  }

  textOf(record: Id): string {
    return lines(this.returnedText(record), this.find(record).typed);
  }

  peopleOf(record: Id): readonly Mentioned[] {
    return this.find(record).people;
  }

  /** In the order in which they were sent. */
  inFlight(record: Id): OutgoingMessage[] {
    return this.find(record).outgoing.filter(({ id }) => this.sending.ids().includes(id));
  }

  returnedToField(record: Id): OutgoingMessage[] {
    return this.find(record).outgoing.filter(({ id }) => !this.sending.ids().includes(id));
  }

  setText(record: Id, text: string): void {
    if (text === this.textOf(record)) return;
    const returned = this.returnedText(record);
    // As long as a returned text stands unchanged at the start of the field, it still counts as the message that was
    // sent, so that `removeStored` can take it out. Once it is edited, all of it is new text.
    if (returned && (text === returned || text.startsWith(`${returned}\n`)))
      this.update(record, { typed: text.slice(returned.length + 1) });
    else this.update(record, { typed: text, outgoing: this.inFlight(record) });
  }

  /** The field turns to another record. What is being typed there goes along, unless that has words of its own. */
  moveText(from: Id, to: Id): void {
    const { typed, people } = this.find(from);
    if (!typed || this.textOf(to)) return;
    this.update(to, { typed, people });
    this.update(from, { typed: '' });
  }

  mention(record: Id, people: readonly Mentioned[]): void {
    this.update(record, { people: [...new Set([...this.peopleOf(record), ...people])] });
  }

  /**
   * Takes the texts out of the field. One that had come back is the same message again, in case it arrives after all.
   * Of a double tap, the second finds none.
   */
  startSending(record: Id, after = 0): readonly OutgoingMessage[] {
    const { typed } = this.find(record);
    const messages = [
      ...this.returnedToField(record),
      ...(typed.trim() ? [{ id: randomUuid(), text: typed, after }] : []),
    ];
    if (messages.length > 0) this.update(record, { typed: '', outgoing: [...this.inFlight(record), ...messages] });
    for (const { id } of messages) this.sending.add(id);
    return messages;
  }

  /**
   * Sends a message that `startSending` has taken out of the field. If the server has not taken it, it is in the field
   * again.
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
        error: () => this.sending.remove(id),
      }),
    );
  }

  /**
   * What was sent after this text gets a higher id on the server, so `removeStored` looks for it only beyond this one.
   */
  onStored(record: Id, sentId: string, storedId = 0): void {
    const { outgoing } = this.find(record);
    const place = outgoing.findIndex(({ id }) => id === sentId);
    const others = outgoing.filter(({ id }) => id !== sentId);
    this.update(record, {
      outgoing: others.map((other, index) =>
        index < place ? other : { ...other, after: Math.max(other.after, storedId) },
      ),
    });
    this.sending.remove(sentId);
  }

  /** The server's copy of a message that is on its way, among those that the user has there. */
  findCopy<Stored extends { id: number; text: string }>(
    record: Id,
    { id }: OutgoingMessage,
    mine: readonly Stored[],
    toStored?: (text: string) => string,
  ): Stored | undefined {
    return matchStoredMessages(this.find(record).outgoing, mine, toStored).get(id);
  }

  /** Drops what the server has got after all: its answer may have come when the page was gone. */
  removeStored(record: Id, mine: readonly { id: number; text: string }[], toStored?: (text: string) => string): void {
    for (const [id, stored] of matchStoredMessages(this.returnedToField(record), mine, toStored))
      this.onStored(record, id, stored.id);
  }

  /** Ties a field to its draft, for as long as its component lives. */
  bindControl(control: FormControl<string>, record: () => Id): void {
    // Shown only when it changes: it lacks the line that has just been begun after a returned text.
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
    return lines(...this.returnedToField(record).map(({ text }) => text));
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

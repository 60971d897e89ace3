import { inject } from '@angular/core';
import { isPermanentError } from '@core/api/http/http-status';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { catchError, defer, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { isOutcomeUnknown } from '../writing/send-or-find';
import { DraftStore, type RecordId } from './draft-store.service';
import { joinDrafts, mergeChanges, rebaseDraft, type JoinTexts, type DraftVersions } from './merge-changes';

interface Read<Content, Stored> {
  /** Reads the record anew, as another device may have changed it. */
  read: () => Observable<Stored | undefined>;
  /** The record on show. It counts if the server does not give it: the read is the app's own caution. */
  held?: Stored | undefined;
  contentOf: (stored: Stored) => Content;
}

interface Save<Content, Stored, Saved extends Stored> extends Read<Content, Stored> {
  /** Gives the record as it is stored then. */
  send: (content: Content, current: Stored) => Observable<Saved>;
}

/** The drafts of one place where people write, by record. */
class Drafts<Content, Id extends RecordId> {
  private readonly store = inject(DraftStore);
  private readonly toasts = inject(ToastService);

  constructor(
    private readonly place: string,
    private readonly join?: JoinTexts,
  ) {}

  /** To be followed in templates and computed signals. */
  get(record: Id): Content | undefined {
    return this.find(record)?.content;
  }

  /** The same, with what is known of the server's copy. */
  find(record: Id): DraftVersions<Content> | undefined {
    const [newest, ...earlier] = this.store.find(this.place, record);
    if (!newest) return undefined;
    const content = earlier.reduce((newer, draft) => joinDrafts(newer, draft.content, this.join), newest.content);
    return { ...newest, content } as DraftVersions<Content>;
  }

  /** The fields that are no longer as they were when the typing began. */
  changedFields(record: Id): Partial<Content> {
    const before = (this.find(record)?.base ?? {}) as Partial<Record<string, unknown>>;
    const changed = Object.entries(this.get(record) ?? {}).filter(([name, value]) => !isDeepEqual(value, before[name]));
    return Object.fromEntries(changed) as Partial<Content>;
  }

  /** To be called with each change, and with what was stored, and shown, before it. What equals that is no draft. */
  set(record: Id, content: Content, stored?: Content): void {
    const { base = stored, sent } = this.find(record) ?? {};
    this.put(record, { content, base, sent });
  }

  delete(record: Id): void {
    this.store.remove(this.place, record);
  }

  /** What was typed while this was being saved stays. The server may have stored it in another form, such as trimmed. */
  onSaved(record: Id, saved: Content, stored = saved): void {
    const content = this.get(record);
    if (content !== undefined) this.put(record, { content: rebaseDraft(content, saved, stored), base: stored });
  }

  /**
   * Puts the unsaved changes into the record as it is stored now, and gives what a form shows: call this with each answer
   * that has the record. Where both have changed the same lines, the draft holds either version, and the user is told.
   */
  rebase(record: Id, stored: Content & object): Content {
    this.merge(record, stored);
    return this.get(record) ?? stored;
  }

  /**
   * Saves a record that other devices may have changed: reads it, puts the unsaved changes into it, sends that, and keeps
   * as a draft only what was typed since. It runs to its end even if its page or its event closes.
   */
  save<Stored, Saved extends Stored>(
    record: Id,
    { send, ...read }: Save<Content & object, Stored, Saved>,
  ): Observable<Saved> {
    return this.readAndRebase(record, read).pipe(
      switchMap(({ current }) => {
        const content = (this.get(record) as (Content & object) | undefined) ?? read.contentOf(current);
        this.onSend(record, content);
        return send(content, current).pipe(
          tap({
            next: (saved) => this.onSaved(record, content, read.contentOf(saved)),
            error: (error: unknown) => {
              const draft = this.find(record);
              if (draft && !isOutcomeUnknown(error)) this.put(record, { ...draft, sent: undefined });
            },
          }),
        );
      }),
    );
  }

  /** The first half of `save`, for what cannot be sent in one request. */
  readAndRebase<Stored>(record: Id, { read, held, contentOf }: Read<Content & object, Stored>) {
    return defer(read).pipe(
      catchError((error: unknown) => (isPermanentError(error) ? of(undefined) : throwError(() => error))),
      map((current) => {
        // An empty text is a record, too.
        if (current != null) return { current, hasClash: this.merge(record, contentOf(current)) };
        if (held === undefined) throw new Error('The record is gone.');
        return { current: held, hasClash: false };
      }),
    );
  }

  /**
   * Remembers what was sent, until it is known whether the server has it. That stays on show until then, also if it is
   * what the server had already: the store may not have that yet.
   */
  onSend(record: Id, sent: Content): void {
    this.put(record, { content: sent, base: sent, ...this.find(record), sent });
  }

  /** Gives the draft to another record, such as the one that a new record has become. */
  move(from: Id, to: Id): void {
    this.store.move(this.place, from, to);
  }

  /** Tells whether both have changed the same. */
  private merge(record: Id, stored: Content & object): boolean {
    const draft = this.find(record) as DraftVersions<Content & object> | undefined;
    if (!draft) return false;
    const { content, sent, hasClash } = mergeChanges(draft, stored, this.join);
    this.put(record, { content, base: stored, sent });
    this.store.renderImmediately();
    if (hasClash) this.toasts.notify('DRAFT_CHANGED_ELSEWHERE');
    return hasClash;
  }

  private put(record: Id, { content, base, sent }: DraftVersions<Content>): void {
    // What was sent may have been stored, so going back to what was there before it is a change.
    if (sent === undefined && isDeepEqual(content, base)) this.delete(record);
    else this.store.put({ place: this.place, record, content, base, sent });
  }
}

/**
 * By its name, the place finds its drafts again in the next document, and in the next release. Fields that hold no
 * paragraphs say what becomes of two texts.
 */
export function injectDrafts<Content, Id extends RecordId = number>(
  place: string,
  join?: JoinTexts,
): Drafts<Content, Id> {
  return new Drafts<Content, Id>(place, join);
}

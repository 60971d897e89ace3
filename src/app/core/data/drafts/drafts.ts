import { inject } from '@angular/core';
import { isPermanentError } from '@core/api/http/http-status';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { catchError, defer, map, of, switchMap, tap, throwError, type Observable } from 'rxjs';
import { isOutcomeUnknown } from '../writing/send-or-find';
import { DraftStore, type RecordId } from './draft-store.service';
import { joinDrafts, mergeChanges, rebaseDraft, type JoinTexts, type DraftVersions } from './merge-changes';

interface Read<Content, Stored> {
  /** Reloads the record, because another device may have changed it. */
  read: () => Observable<Stored | undefined>;
  /** The record as the page shows it. It is used if the server rejects the request to reload the record. */
  fallback?: Stored | undefined;
  contentOf: (stored: Stored) => Content;
}

interface Save<Content, Stored, Saved extends Stored> extends Read<Content, Stored> {
  /** Sends the content, and emits the stored record. */
  send: (content: Content, current: Stored) => Observable<Saved>;
}

/** The drafts of one form or text field, with one draft for each record. */
class Drafts<Content, Id extends RecordId> {
  private readonly store = inject(DraftStore);
  private readonly toasts = inject(ToastService);

  constructor(
    private readonly place: string,
    private readonly join?: JoinTexts,
  ) {}

  /** Returns the draft's content. Call this method in a template or computed signal to track changes. */
  get(record: Id): Content | undefined {
    return this.find(record)?.content;
  }

  /** Returns the draft's content together with its `base` and `sent` versions (see `DraftVersions`). */
  find(record: Id): DraftVersions<Content> | undefined {
    const [newest, ...earlier] = this.store.find(this.place, record);
    if (!newest) return undefined;
    const content = earlier.reduce((newer, draft) => joinDrafts(newer, draft.content, this.join), newest.content);
    return { ...newest, content } as DraftVersions<Content>;
  }

  /** The fields that the user has changed since they began to type. */
  changedFields(record: Id): Partial<Content> {
    const before = (this.find(record)?.base ?? {}) as Partial<Record<string, unknown>>;
    const changed = Object.entries(this.get(record) ?? {}).filter(([name, value]) => !isDeepEqual(value, before[name]));
    return Object.fromEntries(changed) as Partial<Content>;
  }

  /**
   * Call on each change of the form. `stored` is the record's content before the user changed it. Removes the draft if
   * the user has changed everything back.
   */
  set(record: Id, content: Content, stored?: Content): void {
    const { base = stored, sent } = this.find(record) ?? {};
    this.put(record, { content, base, sent });
  }

  delete(record: Id): void {
    this.store.remove(this.place, record);
  }

  /**
   * Call after a save. Keeps only the changes that the user typed after `saved` was sent. `stored` is the content in
   * the response, which may differ from `saved`, because the server trims text.
   */
  onSaved(record: Id, saved: Content, stored = saved): void {
    const content = this.get(record);
    if (content !== undefined) this.put(record, { content: rebaseDraft(content, saved, stored), base: stored });
  }

  /**
   * Merges the unsaved changes into the stored record, and returns what the form should show. Call this with each
   * response that contains the record. If another device has changed the same lines, the draft keeps both versions, and
   * a toast says so.
   */
  rebase(record: Id, stored: Content & object): Content {
    this.merge(record, stored);
    return this.get(record) ?? stored;
  }

  /**
   * Saves a record that other devices may have changed: reloads it, merges the unsaved changes into it, and sends the
   * result. Only changes that the user types after that remain as a draft. Call this within `write` or a `WriteQueue`,
   * so that leaving the page doesn't cancel the save.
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

  /**
   * Reloads and merges the record like `save`, but sends nothing. For saves that take several requests. `hasClash` is
   * `true` if the user and another device have changed the same text or value.
   */
  readAndRebase<Stored>(record: Id, { read, fallback, contentOf }: Read<Content & object, Stored>) {
    return defer(read).pipe(
      catchError((error: unknown) => (isPermanentError(error) ? of(undefined) : throwError(() => error))),
      map((current) => {
        // Compares with null, because a record may be an empty string, which is falsy.
        if (current != null) return { current, hasClash: this.merge(record, contentOf(current)) };
        if (fallback === undefined) throw new Error('The record can no longer be read.');
        return { current: fallback, hasClash: false };
      }),
    );
  }

  /**
   * Call when sending the draft. Keeps the draft until the response arrives, even if it equals the server's content,
   * because the form would otherwise show the content in the NgRx store, which may be older.
   */
  onSend(record: Id, sent: Content): void {
    this.put(record, { content: sent, base: sent, ...this.find(record), sent });
  }

  /** Moves the draft to another record, such as from a new note's temporary id to its stored id. */
  move(from: Id, to: Id): void {
    this.store.move(this.place, from, to);
  }

  /**
   * Merges the draft into the stored record. Returns whether the user and another device have changed the same text or
   * value.
   */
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
    // Keeps the draft while `sent` is set, even if the draft equals `base`, for example because the user has changed
    // everything back. If the server has stored `sent`, the draft is still needed to undo that.
    if (sent === undefined && isDeepEqual(content, base)) this.delete(record);
    else this.store.put({ place: this.place, record, content, base, sent });
  }
}

/**
 * Returns the drafts of one form or text field. Never change its `place`, which identifies them in storage. If two
 * devices have changed the same text, the draft contains both versions as two paragraphs. For fields that can't hold
 * paragraphs, pass another function as `join`.
 */
export function injectDrafts<Content, Id extends RecordId = number>(
  place: string,
  join?: JoinTexts,
): Drafts<Content, Id> {
  return new Drafts<Content, Id>(place, join);
}

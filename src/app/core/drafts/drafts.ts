import { inject } from '@angular/core';
import { isDeepEqual } from '../collections/is-deep-equal';
import { ToastService } from '../notifications/toast.service';
import { DraftStore, type Draft, type RecordId } from './draft-store.service';
import { joinDrafts, mergeChanges, type JoinTexts } from './merge-changes';

/** The drafts of one place where people write, by record. */
class Drafts<Content, Id extends RecordId> {
  constructor(
    private readonly store: DraftStore,
    private readonly toasts: ToastService,
    private readonly place: string,
    private readonly join?: JoinTexts,
  ) {}

  /** To be followed in templates and computed signals. */
  get(record: Id): Content | undefined {
    return this.find(record)?.content as Content | undefined;
  }

  /** What was stored when the typing began. */
  before(record: Id): Content | undefined {
    return this.find(record)?.base as Content | undefined;
  }

  /** The fields that are no longer as they were when the typing began. */
  changes(record: Id): Partial<Content> {
    const before = (this.before(record) ?? {}) as Partial<Record<string, unknown>>;
    const changed = Object.entries(this.get(record) ?? {}).filter(([name, value]) => !isDeepEqual(value, before[name]));
    return Object.fromEntries(changed) as Partial<Content>;
  }

  /** To be called with each change. What equals the stored content is no draft. */
  set(record: Id, content: Content, stored?: Content): void {
    const base = this.before(record) ?? stored;
    if (isDeepEqual(content, base)) this.delete(record);
    else this.store.put({ place: this.place, record, content, base });
  }

  delete(record: Id): void {
    this.store.remove(this.place, record);
  }

  /** What was typed while this was being saved stays. The server may have stored it in another form, such as trimmed. */
  onSaved(record: Id, saved: Content, stored = saved): void {
    const content = this.get(record);
    this.delete(record);
    if (content !== undefined && !isDeepEqual(content, saved)) this.set(record, content, stored);
  }

  /**
   * What a form shows over a stored record: its draft, if there is one. A text that was changed both here and elsewhere
   * since the typing began holds both, and the user is told.
   */
  open(record: Id, stored: Content & object): Content {
    const draft = this.find(record);
    if (!draft) return stored;
    const { content, hasClash } = mergeChanges(
      draft.content as Content & object,
      draft.base as (Content & object) | undefined,
      stored,
      this.join,
    );
    this.delete(record);
    this.set(record, content, stored);
    if (hasClash) this.toasts.notify('DRAFT_CHANGED_ELSEWHERE');
    return content;
  }

  private find(record: Id): Draft | undefined {
    const [newest, ...earlier] = this.store.find(this.place, record);
    if (!newest) return undefined;
    const join = (newer: unknown, { content }: Draft) => joinDrafts(newer, content, this.join);
    return { ...newest, content: earlier.reduce(join, newest.content) };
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
  return new Drafts<Content, Id>(inject(DraftStore), inject(ToastService), place, join);
}

import { inject } from '@angular/core';
import { isDeepEqual } from '../collections/is-deep-equal';
import { DraftStore, type RecordId } from './draft-store.service';
import { mergeChanges } from './merge-changes';

/** The drafts of one place where people write, by record. */
class Drafts<Content, Id extends RecordId> {
  constructor(
    private readonly store: DraftStore,
    private readonly place: string,
  ) {}

  /** To be followed in templates and computed signals. */
  get(record: Id): Content | undefined {
    return this.store.find(this.place, record)?.content as Content | undefined;
  }

  /** To be called with each change. What equals the stored content is no draft. */
  set(record: Id, content: Content, stored?: Content): void {
    const base = (this.store.find(this.place, record)?.base as Content | undefined) ?? stored;
    if (isDeepEqual(content, base)) this.delete(record);
    else this.store.put({ place: this.place, record, content, base });
  }

  delete(record: Id): void {
    this.store.remove(this.place, record);
  }

  /** What was typed while this was being saved stays. */
  onSaved(record: Id, saved: Content): void {
    const content = this.get(record);
    this.delete(record);
    if (content !== undefined) this.set(record, content, saved);
  }

  /**
   * What a form shows over a stored record: its draft, if there is one. Fields that were changed both here and
   * elsewhere since the typing began hold both texts, and the user is to be told.
   */
  open(record: Id, stored: Content & object): { content: Content; isMerged: boolean } {
    const draft = this.store.find(this.place, record);
    if (!draft) return { content: stored, isMerged: false };
    const merged = mergeChanges(draft.content as Content & object, draft.base as Content & object, stored);
    this.delete(record);
    this.set(record, merged.content, stored);
    return merged;
  }
}

/** By its name, the place finds its drafts again in the next document, and in the next release. */
export function injectDrafts<Content, Id extends RecordId = number>(place: string): Drafts<Content, Id> {
  return new Drafts<Content, Id>(inject(DraftStore), place);
}

import { computed, effect, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { mergeChanges } from '@core/drafts/merge-changes';
import { EMPTY_NOTE, injectNoteDrafts, isSameContent, joinNoteTexts, type NoteDraftId } from '../../data/note-drafts';
import type { NoteContent } from '../../data/note.model';

/** The fields of a note. They show what is typed and not saved, or else what is stored, also once another device changes it. */
export function injectNoteForm(record: () => NoteDraftId, stored: () => NoteContent) {
  const drafts = injectNoteDrafts();
  const form = new FormGroup({
    title: new FormControl('', { nonNullable: true, validators: Validators.required }),
    body: new FormControl('', { nonNullable: true }),
  });
  const content = computed(() => drafts.get(record()) ?? stored());
  const change = (changed: Partial<NoteContent>) => drafts.set(record(), { ...content(), ...changed }, stored());

  /** What the fields held until now. What a key has changed is told from this. */
  let shown = EMPTY_NOTE;
  const show = () => {
    shown = content();
    const { title, body, images } = shown;
    // The server cuts off a blank at the end. If a note saves itself while its user types, the blank before the next
    // word must stay.
    if (!isSameContent({ ...form.getRawValue(), images }, shown)) form.setValue({ title, body });
  };
  effect(() => {
    content();
    untracked(show);
  });
  form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
    // Words from another device may have come a moment before the key, and are not in the fields yet. So both are
    // joined.
    change(mergeChanges({ ...shown, ...form.getRawValue() }, shown, content(), joinNoteTexts).content);
    show();
  });
  return { form, content, change };
}

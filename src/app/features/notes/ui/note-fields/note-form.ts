import { computed, effect, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { mergeChanges } from '@core/drafts/merge-changes';
import { EMPTY_NOTE, injectNoteDrafts, isSameContent, joinNoteTexts, type NoteRecord } from '../../data/note-drafts';
import type { NoteContent } from '../../data/note.model';

/** The fields of a note. They show what is typed and not saved, or else what is stored, also once another device changes it. */
export function injectNoteForm(record: () => NoteRecord, stored: () => NoteContent) {
  const drafts = injectNoteDrafts();
  const form = new FormGroup({
    title: new FormControl('', { nonNullable: true, validators: Validators.required }),
    body: new FormControl('', { nonNullable: true }),
  });
  const content = computed(() => drafts.get(record()) ?? stored());
  const change = (changed: Partial<NoteContent>) => drafts.set(record(), { ...content(), ...changed }, stored());

  /** What the fields were last filled with, or held. */
  let shown = EMPTY_NOTE;
  const show = () => {
    shown = content();
    const { title, body, images } = shown;
    // A save by itself must not take away the blank before the next word.
    if (!isSameContent({ ...form.getRawValue(), images }, shown)) form.setValue({ title, body });
  };
  effect(() => {
    content();
    untracked(show);
  });
  form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
    // Words from another device may have come a moment before the key, and are not in the fields yet.
    change(mergeChanges({ ...shown, ...form.getRawValue() }, shown, content(), joinNoteTexts).content);
    show();
  });
  return { form, content, change };
}

import { computed, effect, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { injectNoteDrafts, isSameContent, type NoteRecord } from '../../data/note-drafts';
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

  effect(() => {
    const { title, body, images } = content();
    untracked(() => {
      // A save by itself must not take away the blank before the next word.
      if (!isSameContent({ ...form.getRawValue(), images }, content())) form.setValue({ title, body });
    });
  });
  form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => change(form.getRawValue()));
  return { form, content, change };
}

import { computed, effect, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { keepCaret } from '@core/interaction/keep-caret';
import { injectNoteDrafts, isSameContent, type NoteDraftId } from '@features/notes/data/note-drafts';
import type { NoteContent } from '@features/notes/data/note.model';

/**
 * Creates the form for a note. The form shows the unsaved draft, if any. Otherwise, it shows the stored note, including
 * changes from other devices.
 */
export function injectNoteForm(draftId: () => NoteDraftId, stored: () => NoteContent) {
  const drafts = injectNoteDrafts();
  const form = new FormGroup({
    title: new FormControl('', { nonNullable: true, validators: Validators.required }),
    body: new FormControl('', { nonNullable: true }),
  });
  const content = computed(() => drafts.get(draftId()) ?? stored());

  const change = (changed: Partial<NoteContent>) => drafts.set(draftId(), { ...content(), ...changed }, stored());

  const updateFields = () => {
    const { title, body, images } = content();
    // Leaves the fields unchanged if only surrounding spaces differ, because the server removes these spaces.
    // Otherwise, an automatic save while the user types would remove the space before the next word.
    if (!isSameContent({ ...form.getRawValue(), images }, content())) keepCaret(() => form.setValue({ title, body }));
  };
  effect(() => {
    content();
    untracked(updateFields);
  });
  form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => change(form.getRawValue()));
  const isUnsaved = computed(() => !isSameContent(content(), stored()));
  return { form, content, change, isUnsaved, discard: () => drafts.delete(draftId()) };
}

import { Component, inject, input, signal, type OnDestroy } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { noteContentOf, EMPTY_NOTE } from '@features/notes/data/note-drafts';
import type { Note } from '@features/notes/data/note.model';
import { NoteActionComponent } from '@features/notes/ui/note-action/note-action.component';
import { injectNoteForm } from '@features/notes/ui/note-fields/inject-note-form';
import { NoteFieldsComponent } from '@features/notes/ui/note-fields/note-fields.component';
import { NoteImagesComponent } from '@features/notes/ui/note-images/note-images.component';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { debounceTime } from 'rxjs';
import { NotesTabFacadeService } from '../../data/notes-tab-facade.service';
import { AgendaSessionNotesTabActions } from '../../data/notes-tab.actions';
import type { OpenNoteForm } from '../../data/notes-tab.reducer';

const AUTO_SAVE_DELAY_MS = 5000;

/**
 * Auto-saves an existing note after a delay, and when the form closes. A new note is marked as unsaved until the user
 * taps Save.
 */
@Component({
  selector: 'pv-notes-tab-detail-form',
  imports: [
    NoteActionComponent,
    NoteFieldsComponent,
    NoteImagesComponent,
    ReactiveFormsModule,
    UnsavedChangesComponent,
  ],
  templateUrl: './notes-tab-detail-form.component.html',
  styleUrl: '../notes-pane.scss',
})
export class NotesTabDetailFormComponent implements OnDestroy {
  readonly detail = input.required<OpenNoteForm>();
  readonly session = input.required<SessionRecord>();
  /** `undefined` until a new note is stored. */
  readonly note = input<Note>();

  protected readonly facade = inject(NotesTabFacadeService);
  private readonly pendingActions = inject(PendingActions);
  protected readonly actions = AgendaSessionNotesTabActions;
  protected readonly appName = injectAppName();
  /** The number of pending image uploads. An uploaded image becomes part of the note with the next save. */
  protected readonly uploadCount = signal(0);
  protected readonly fields = injectNoteForm(
    () => this.detail().draftId,
    () => noteContentOf(this.note() ?? EMPTY_NOTE),
  );
  protected readonly form = this.fields.form;
  protected readonly images = () => this.fields.content().images;

  constructor() {
    this.form.valueChanges
      .pipe(debounceTime(AUTO_SAVE_DELAY_MS), takeUntilDestroyed())
      .subscribe(() => this.autoSave());
  }

  ngOnDestroy(): void {
    this.autoSave();
  }

  protected isSaving(): boolean {
    return this.pendingActions.has(this.actions.saveNote, { draftId: this.detail().draftId });
  }

  protected save(): void {
    const { formId, draftId } = this.detail();
    if (this.form.invalid) this.form.markAllAsTouched();
    else this.facade.dispatch(this.actions.saveNote({ session: this.session(), formId, draftId }));
  }

  protected endUpload(imageUrl?: string): void {
    this.uploadCount.update((count) => Math.max(0, count - 1));
    if (imageUrl) this.fields.change({ images: [...this.images(), imageUrl] });
  }

  protected deleteImage(imageUrl: string): void {
    this.fields.change({ images: this.images().filter((url) => url !== imageUrl) });
  }

  private autoSave(): void {
    const { draftId } = this.detail();
    if (typeof draftId === 'number') this.facade.dispatch(this.actions.autoSaveNote({ noteId: draftId }));
  }
}

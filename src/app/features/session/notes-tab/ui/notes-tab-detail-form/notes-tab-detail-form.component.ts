import { Component, inject, input, type OnDestroy, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { injectAppName } from '@core/app-core/current-app-name';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { NoteActionComponent } from '@features/notes/ui/note-action/note-action.component';
import { NoteFieldsComponent } from '@features/notes/ui/note-fields/note-fields.component';
import { buildNoteForm } from '@features/notes/ui/note-fields/note-form';
import { NoteImagesComponent } from '@features/notes/ui/note-images/note-images.component';
import { NotesTabFacadeService } from '../../data/notes-tab-facade.service';
import { AgendaSessionNotesTabActions } from '../../data/notes-tab.actions';
import type { DetailState } from '../../data/notes-tab.reducer';

/** The fields are filled once and only report from then on, so that no answer can overwrite a keystroke. */
@Component({
  selector: 'pv-notes-tab-detail-form',
  imports: [NoteActionComponent, NoteFieldsComponent, NoteImagesComponent, ReactiveFormsModule],
  templateUrl: './notes-tab-detail-form.component.html',
  styleUrl: '../notes-pane.scss',
})
export class NotesTabDetailFormComponent implements OnInit, OnDestroy {
  readonly detail = input.required<DetailState>();
  readonly session = input.required<SessionRecord>();

  protected readonly facade = inject(NotesTabFacadeService);
  protected readonly actions = AgendaSessionNotesTabActions;
  protected readonly appName = injectAppName();
  protected readonly form = buildNoteForm();

  constructor() {
    this.form.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.facade.dispatch(this.actions.editNote(this.form.getRawValue())));
  }

  ngOnInit(): void {
    const { title, body } = this.detail().content;
    this.form.setValue({ title, body }, { emitEvent: false });
  }

  ngOnDestroy(): void {
    const { formId, sessionId } = this.detail();
    this.facade.dispatch(this.actions.closeForm({ formId, sessionId }));
  }

  protected save(): void {
    const { formId, noteId } = this.detail();
    if (this.form.invalid) this.form.markAllAsTouched();
    else this.facade.dispatch(this.actions.saveNote({ session: this.session(), formId, noteId }));
  }
}

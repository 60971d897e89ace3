import { Component, input, output } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { noteContentOf } from '../data/note-drafts';
import type { Note } from '../data/note.model';
import { injectNoteForm } from './note-fields/inject-note-form';
import { NoteFieldsComponent } from './note-fields/note-fields.component';

/** The form of a note's page. Keeps unsaved changes for the next visit. The projected content appears above "Save". */
@Component({
  selector: 'pv-note-form',
  imports: [BusyDirective, IonButton, NoteFieldsComponent, ReactiveFormsModule, TranslatePipe, UnsavedChangesComponent],
  template: `
    <form class="pv-stack" [formGroup]="fields.form" (ngSubmit)="submit()">
      <pv-note-fields class="pv-card pv-card--padded" [inert]="submittingNote()" />
      <div class="pv-card pv-card--padded" [inert]="submittingNote()"><ng-content /></div>
      @if (fields.isUnsaved() && !submittingNote()) {
        <pv-unsaved-changes (discard)="fields.discard()" />
      }
      <ion-button type="submit" [disabled]="uploadingImage()" [pvBusy]="submittingNote()">{{
        'NOTES_SAVE' | translate
      }}</ion-button>
    </form>
  `,
  styles: 'pv-note-fields { --note-rows: 9; } [inert] { opacity: 0.6; }',
})
export class NoteFormComponent {
  readonly note = input.required<Note>();
  /** Makes the fields inert during a save. The page closes afterwards, so new input would be lost. */
  readonly submittingNote = input.required<boolean>();
  /** Disables "Save" during an upload. Saving would close the page, and the image would be lost. */
  readonly uploadingImage = input.required<boolean>();
  readonly submitNote = output();

  protected readonly fields = injectNoteForm(
    () => this.note().id,
    () => noteContentOf(this.note()),
  );

  protected submit(): void {
    const { form } = this.fields;
    if (form.invalid) form.markAllAsTouched();
    else if (!this.submittingNote() && !this.uploadingImage()) this.submitNote.emit();
  }
}

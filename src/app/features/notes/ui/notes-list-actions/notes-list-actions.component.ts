import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { NoteActionComponent } from '../note-action/note-action.component';

@Component({
  selector: 'pv-notes-list-actions',
  imports: [IonButton, NoteActionComponent, TranslatePipe],
  templateUrl: './notes-list-actions.component.html',
  styles: ':host { display: flex; flex-wrap: wrap; gap: var(--pv-space-1); }',
})
export class NotesListActionsComponent {
  readonly hasNotes = input.required<boolean>();
  readonly hasSelection = input.required<boolean>();
  readonly deleteMode = input.required<boolean>();
  readonly creatingNote = input.required<boolean>();
  readonly emailingNotes = input.required<boolean>();

  readonly createNote = output();
  readonly emailNotes = output();
  readonly startDelete = output();
  readonly cancelDelete = output();
  readonly confirmDelete = output();
}

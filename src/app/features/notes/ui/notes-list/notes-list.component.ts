import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Note } from '../../data/note.model';
import { NoteSummaryComponent } from '../note-summary/note-summary.component';

@Component({
  selector: 'pv-notes-list',
  imports: [NoteSummaryComponent, TranslatePipe],
  templateUrl: './notes-list.component.html',
  styleUrl: './notes-list.component.scss',
})
export class NotesListComponent {
  readonly notes = input.required<readonly (Note & { isUnsaved?: boolean })[]>();
  readonly deleteMode = input.required<boolean>();
  readonly notesToDelete = input.required<ReadonlySet<number>>();
  readonly showTimes = input(true);

  readonly selectNoteForNav = output<number>();
  readonly selectNoteForDelete = output<number>();
}

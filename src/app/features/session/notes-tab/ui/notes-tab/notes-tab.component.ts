import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { injectNoteDrafts } from '@features/notes/data/note-drafts';
import { isSessionNote, newestFirst } from '@features/notes/data/note-rules';
import { NoteActionComponent } from '@features/notes/ui/note-action/note-action.component';
import { NotesListComponent } from '@features/notes/ui/notes-list/notes-list.component';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { NotesTabFacadeService } from '../../data/notes-tab-facade.service';
import { AgendaSessionNotesTabActions } from '../../data/notes-tab.actions';
import { NotesTabDetailFormComponent } from '../notes-tab-detail-form/notes-tab-detail-form.component';

@Component({
  selector: 'pv-agenda-session-notes-tab',
  imports: [LoadStateComponent, NoteActionComponent, NotesListComponent, NotesTabDetailFormComponent, TranslatePipe],
  templateUrl: './notes-tab.component.html',
  styleUrl: '../notes-pane.scss',
})
export class AgendaSessionNotesTabComponent implements OnInit {
  readonly session = input.required<SessionRecord>();

  private readonly drafts = injectNoteDrafts();
  protected readonly facade = inject(NotesTabFacadeService);
  protected readonly pendingActions = inject(PendingActions);
  protected readonly actions = AgendaSessionNotesTabActions;
  protected readonly tab = toSignal(this.facade.getNotesTab(), { requireSync: true });
  protected readonly selected = computed(() => new Set(this.tab().selectedNotes));
  /**
   * The open form as a list, for a loop in the template that creates new fields for each form. If the note was deleted
   * elsewhere, the form stays open while it has unsaved changes.
   */
  protected readonly openForms = computed(() => {
    const { detailState: detail, notes } = this.tab();
    if (!detail) return [];
    const note = notes.find(({ id }) => id === detail.draftId);
    return note || typeof detail.draftId === 'string' || this.drafts.get(detail.draftId) ? [{ detail, note }] : [];
  });
  protected readonly listedNotes = computed(() =>
    this.tab()
      .notes.filter(({ object_id }) => object_id === this.session().id)
      .sort((a, b) => Number(isSessionNote(b)) - Number(isSessionNote(a)) || newestFirst(a, b)),
  );

  ngOnInit(): void {
    if (this.tab().status !== 'loaded')
      this.facade.dispatch(this.actions.initialiseComponent({ sessionId: this.session().id }));
  }
}

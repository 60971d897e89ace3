import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { toggled } from '@core/util/collections/toggled';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { exhaustMap, map, Subject } from 'rxjs';
import { noteContentOf, injectNoteDrafts, isSameContent } from '../../data/note-drafts';
import { NoteTypeEnum, type NoteType } from '../../data/note.model';
import { NotesFacadeService } from '../../data/notes-facade.service';
import { NotesListPageActions } from '../../data/notes.actions';
import { NotesListActionsComponent } from '../../ui/notes-list-actions/notes-list-actions.component';
import { NotesListComponent } from '../../ui/notes-list/notes-list.component';

@Component({
  selector: 'pv-notes-list-page',
  imports: [
    IonContent,
    LoadStateComponent,
    NotesListActionsComponent,
    NotesListComponent,
    PageComponent,
    TranslatePipe,
  ],
  templateUrl: './notes-list-page.component.html',
  styleUrl: './notes-list-page.component.scss',
})
export class NotesListPageComponent {
  private readonly dialogs = inject(DialogService);
  private readonly drafts = injectNoteDrafts();
  private readonly facade = inject(NotesFacadeService);

  protected readonly view = toSignal(this.facade.getListView(), { requireSync: true });
  /** The notes of the selected tab, including unsaved changes. */
  protected readonly notes = computed(() =>
    this.view().notes.map((note) => {
      const draft = this.drafts.get(note.id);
      return { ...note, ...draft, isUnsaved: !!draft && !isSameContent(draft, noteContentOf(note)) };
    }),
  );
  protected readonly deleteMode = signal(false);
  protected readonly notesToDelete = signal<ReadonlySet<number>>(new Set());
  protected readonly deleteRequests = new Subject<void>();

  constructor() {
    this.facade.dispatch(NotesListPageActions.enterPage());
    const restoredTab = keepPageState('tab', () => this.view().visibleNoteType)();
    if (restoredTab) this.selectTab(restoredTab);
    inject(DestroyRef).onDestroy(() => this.facade.dispatch(NotesListPageActions.leavePage()));

    this.deleteRequests
      .pipe(
        exhaustMap(() => this.confirmDeletion()),
        takeUntilDestroyed(),
      )
      .subscribe((noteIds) => {
        this.facade.dispatch(NotesListPageActions.deleteNotes({ noteIds }));
        this.endDeleteMode();
      });
  }

  protected selectTab(noteType: NoteType): void {
    this.facade.dispatch(NotesListPageActions.selectNoteType({ noteType }));
  }

  protected open(noteId: number): void {
    this.facade.dispatch(NotesListPageActions.selectNote({ noteId }));
  }

  protected createNote(): void {
    this.facade.dispatch(NotesListPageActions.createNote());
  }

  protected email(): void {
    this.facade.dispatch(NotesListPageActions.emailNotes());
  }

  protected toggle(noteId: number): void {
    this.notesToDelete.update((ids) => toggled(ids, noteId));
  }

  protected endDeleteMode(): void {
    this.deleteMode.set(false);
    this.notesToDelete.set(new Set());
  }

  /** If no note is selected, deletes all notes of the tab. The dialog mentions this only on the tab with all notes. */
  private confirmDeletion() {
    const { notes, visibleNoteType } = this.view();
    const selectedIds = [...this.notesToDelete()];
    const noteIds = selectedIds.length ? selectedIds : notes.map(({ id }) => id);
    const texts =
      !selectedIds.length && visibleNoteType === NoteTypeEnum.all
        ? { title: 'NOTES_DELETE_ALL_TITLE', message: 'NOTES_DELETE_ALL_MESSAGE' }
        : { title: 'NOTES_DELETE_SELECTED', message: 'NOTES_DELETE_MESSAGE' };
    return this.dialogs.showConfirm(texts).pipe(map(() => noteIds));
  }
}

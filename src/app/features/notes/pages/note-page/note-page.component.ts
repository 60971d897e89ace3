import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app/current-app-name';
import { IonContent } from '@ionic/angular/ion-content';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { NotesFacadeService } from '../../data/notes-facade.service';
import { NotePageActions } from '../../data/notes.actions';
import { NoteFormComponent } from '../../ui/note-form.component';
import { NoteImagesComponent } from '../../ui/note-images/note-images.component';
import { SessionNoteHeaderComponent } from '../../ui/session-note-header.component';

@Component({
  selector: 'pv-note-page',
  imports: [
    IonContent,
    LoadStateComponent,
    NoteFormComponent,
    NoteImagesComponent,
    PageComponent,
    SessionNoteHeaderComponent,
  ],
  templateUrl: './note-page.component.html',
})
export class NotePageComponent {
  protected readonly facade = inject(NotesFacadeService);
  protected readonly actions = NotePageActions;
  protected readonly appName = injectAppName();
  protected readonly view = toSignal(this.facade.getNoteView(), { requireSync: true });
  /** At most one note. An array, so that `@for` creates a new form for each note. */
  protected readonly visibleNotes = computed(() => [this.view().note ?? []].flat());

  constructor() {
    onDetailPage('noteId', {
      enter: (noteId) => this.facade.dispatch(NotePageActions.enterPage({ noteId })),
      leave: () => this.facade.dispatch(NotePageActions.leavePage()),
    });
  }
}

import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isSessionNote } from '../data/note-rules';
import type { Note } from '../data/note.model';
import { NoteSummaryComponent } from './note-summary/note-summary.component';

@Component({
  selector: 'pv-session-note-header',
  imports: [NoteSummaryComponent, TranslatePipe],
  template: `
    <pv-note-summary [note]="note()">
      <span class="pv-muted label">{{ 'AGENDA_SESSION_NOTES_TAB_EDITING_HEADER_LABEL' | translate }}</span>
      <h1>{{ note().title || ('AGENDA_SESSION_NOTES_TAB_NEW_HEADER' | translate) }}</h1>
    </pv-note-summary>
    @if (sessionId(); as sessionId) {
      <button
        type="button"
        class="pv-icon-button"
        [attr.aria-label]="'NOTES_AGENDA' | translate"
        (click)="selectSession.emit(sessionId)"
      >
        <span class="material-icons pv-mirror" aria-hidden="true">arrow_forward</span>
      </button>
    }
  `,
  styles: `
    @use 'colours';

    :host {
      display: flex;
      align-items: center;
      gap: var(--pv-space-2);
    }

    .label {
      font-size: var(--pv-font-caption);
    }

    h1 {
      font-size: var(--pv-font-title);
    }

    button {
      color: colours.on-card(primary);
    }
  `,
  host: { class: 'pv-card pv-card--padded' },
})
export class SessionNoteHeaderComponent {
  readonly note = input.required<Note>();
  readonly selectSession = output<number>();

  protected readonly sessionId = computed(() => (isSessionNote(this.note()) ? this.note().object_id : null));
}

import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { sessionTimeText, isSessionNote } from '../../data/note-rules';
import type { Note } from '../../data/note.model';

/**
 * A note's icon and the projected heading. Below them, the title and the time of the record that the note is attached
 * to.
 */
@Component({
  selector: 'pv-note-summary',
  imports: [TranslatePipe],
  template: `
    @if (showIcon()) {
      <span class="material-icons" aria-hidden="true">{{ icon() }}</span>
    }
    <span class="lines">
      <ng-content />
      @if (isUnsaved()) {
        <span class="unsaved">{{ 'USER_PROFILE_UNSAVED_CHANGES_CONFIRM_TITLE' | translate }}</span>
      }
      @if (note().content_object?.title; as title) {
        <span class="pv-muted">{{ title }}</span>
      }
      @if (showTime() && time()) {
        <span class="pv-muted time">{{ time() }}</span>
      }
    </span>
  `,
  styleUrl: './note-summary.component.scss',
})
export class NoteSummaryComponent {
  readonly note = input.required<Note>();
  readonly isUnsaved = input<boolean>();
  readonly showIcon = input(true);
  readonly showTime = input(true);

  protected readonly icon = computed(() => (isSessionNote(this.note()) ? 'event_note' : 'note'));
  protected readonly time = computed(() => sessionTimeText(this.note()));
}

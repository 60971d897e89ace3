import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import type { ScheduledItem } from '../data/scheduled-item.model';

@Component({
  selector: 'pv-personal-agenda-meeting-card',
  imports: [DateFormatPipe, TranslatePipe],
  template: `
    <div class="top">
      <img class="tile" alt="" src="assets/images/meeting-tile.png" />
      <div class="heading">
        <p class="when">
          <bdi>{{ meeting().start | dateFormat: 'time' }} - {{ meeting().end | dateFormat: 'time' }}</bdi>
        </p>
        <button type="button" class="title pv-stretched" (click)="meetingClick.emit()">
          {{ meeting().title || ('PERSONAL_AGENDA_SCHEDULED_ITEM_FALLBACK' | translate) }}
        </button>
        <p class="subtitle">{{ 'PERSONAL_AGENDA_MEETING_SUBTEXT' | translate }}</p>
      </div>
    </div>
  `,
  styles: `
    @use '../../ui/schedule-row';

    .top {
      padding: var(--pv-space-4);
    }
  `,
  host: { class: 'flat-styling' },
})
export class MeetingCardComponent {
  readonly meeting = input.required<ScheduledItem>();
  readonly meetingClick = output();
}

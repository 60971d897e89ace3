import { Component, computed, input } from '@angular/core';
import { formatDate } from '@core/util/time/format-date';
import { isSameLocalDay } from '@core/util/time/local-day';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import type { MeetingRecord } from '../data/meeting.model';

/** Shows the date above the first meeting of each day. */
@Component({
  selector: 'pv-meeting-booking-day-break',
  imports: [TranslatePipe],
  template: `
    @if (dateString(); as date) {
      <p>
        <span class="pv-on-background">{{ date | translate }}</span>
      </p>
    }
  `,
  styles: `
    @use 'colours';

    p {
      display: flex;
      align-items: center;
      gap: var(--pv-space-3);
      margin: 0 0 var(--pv-space-3);
      color: colours.on-card(accent);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-strong);

      &::after {
        content: '';
        flex: 1;
        border-block-start: 1px solid rgba(var(--pv-accent-color-rgb), 0.4);
      }
    }
  `,
})
export class MeetingBookingDayBreakComponent {
  private readonly now = injectNow();

  readonly items = input.required<MeetingRecord[]>();
  /** The index in `items` of the meeting below this heading. */
  readonly index = input.required<number>();

  protected readonly dateString = computed(() => {
    const start = this.items()[this.index()]?.start;
    const previous = this.items()[this.index() - 1]?.start;
    if (!start || (previous && isSameLocalDay(previous, start))) return undefined;
    return isSameLocalDay(start, this.now()) ? 'MEETINGS_TODAY' : formatDate(start, 'shortDate');
  });
}

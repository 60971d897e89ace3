import { afterNextRender, Component, computed, ElementRef, inject, input } from '@angular/core';
import { scrollWithoutHidingField } from '@core/interaction/scroll-without-hiding-field';
import { isSameLocalDay } from '@core/util/time/local-day';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import type { DateSeparation } from '../data/date-separations';
import { isOnNow } from '../data/session-times';

/** The heading of one day of search results. */
@Component({
  selector: 'pv-day-divider',
  imports: [DateFormatPipe, TranslatePipe],
  template: `
    @let date = day().date | dateFormat: 'longDate';
    <h2
      tabindex="0"
      [class.today]="isToday()"
      [attr.aria-label]="'AGENDA_LIST_HEADER_LABEL' | translate: { date, sessions: day().sessions.length }"
    >
      {{ date }}
    </h2>
  `,
  styles: `
    :host {
      position: sticky;
      z-index: 2;
      inset-block-start: 0;
      display: flex;
      margin-inline: calc(-1 * var(--pv-space-1));
      padding: var(--pv-space-2) var(--pv-space-1);
      background: var(--pv-background-color);
    }

    h2 {
      padding: var(--pv-space-1) var(--pv-space-3);
      border-radius: var(--pv-radius-round);
      background: var(--pv-subtle-background);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);
    }

    .today {
      background: var(--pv-primary-color);
      color: var(--pv-text-on-primary-color);
      font-weight: var(--pv-weight-strong);
    }
  `,
})
export class DayDividerComponent {
  private readonly now = injectNow();

  readonly day = input.required<DateSeparation>();
  protected readonly isToday = computed(() => isSameLocalDay(this.day().date, this.now()));

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      // If a session is on now, `ScheduleListComponent` scrolls to that session instead.
      if (this.isToday() && !this.day().sessions.some(({ slim }) => isOnNow(slim))) scrollWithoutHidingField(host);
    });
  }
}

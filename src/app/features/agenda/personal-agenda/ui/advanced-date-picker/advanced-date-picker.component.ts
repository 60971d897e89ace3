import { Component, computed, input, output } from '@angular/core';
import { americanOrDeviceLanguage } from '@core/util/text/device-language';
import { startOfLocalDay } from '@core/util/time/local-day';

const partOf = (options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(americanOrDeviceLanguage(), options);
const WEEKDAY = partOf({ weekday: 'short' });
const DAY = partOf({ day: '2-digit' });
const MONTH = partOf({ month: 'short' });

/** A row of days, with the selected day in the middle. Each date is the start of a local day. */
@Component({
  selector: 'pv-advanced-date-picker',
  template: `
    @for (day of days(); track day.date) {
      <button
        type="button"
        [style.--place]="day.place"
        [inert]="day.place < 0 || day.place >= visibleSegments()"
        [attr.aria-pressed]="day.date === selectedDate()"
        [class.active]="activeDates().includes(day.date)"
        (click)="dateChange.emit(day.date)"
      >
        {{ day.weekday }} <strong>{{ day.day }}</strong> {{ day.month }}
      </button>
    }
  `,
  styleUrl: './advanced-date-picker.component.scss',
  host: { '[style.--segments]': 'visibleSegments()' },
})
export class AdvancedDatePickerComponent {
  /** The days to mark with a dot. */
  readonly activeDates = input.required<readonly number[]>();
  readonly selectedDate = input.required<number>();
  readonly visibleSegments = input(7);
  readonly dateChange = output<number>();

  /** The visible days, and about half as many on each side, which slide in when another day is selected. */
  protected readonly days = computed(() => {
    const reach = this.visibleSegments() - 1;
    return Array.from({ length: 2 * reach + 1 }, (_, index) => {
      const date = +startOfLocalDay(this.selectedDate(), index - reach);
      const place = index - reach / 2;
      return { date, place, weekday: WEEKDAY.format(date), day: DAY.format(date), month: MONTH.format(date) };
    });
  });
}

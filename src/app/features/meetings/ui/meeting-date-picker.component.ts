import { Component, computed, input, output } from '@angular/core';
import { isEnglishDevice } from '@core/util/text/device-language';
import { dateParts, formatDate } from '@core/util/time/format-date';
import { TranslatePipe } from '@ngx-translate/core';
import { addDays } from '../data/meeting-time';

@Component({
  selector: 'pv-meeting-date-picker',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'MEETINGS_AVAILABIITY_PREV_DAY' | translate"
      (click)="step(-1)"
    >
      <span class="material-icons pv-mirror" aria-hidden="true">chevron_left</span>
    </button>
    <h2 aria-live="polite">{{ label() }}</h2>
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'MEETINGS_AVAILABIITY_NEXT_DAY' | translate"
      (click)="step(1)"
    >
      <span class="material-icons pv-mirror" aria-hidden="true">chevron_right</span>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }

    h2 {
      font-size: var(--pv-font-body);
    }
  `,
})
export class MeetingDatePickerComponent {
  readonly selectedDate = input.required<string>();
  readonly changeDate = output<string>();

  protected readonly label = computed(() => {
    const format = { weekday: 'long', day: 'numeric', month: 'short' } as const;
    if (!isEnglishDevice()) return formatDate(this.selectedDate(), format);
    const { weekday, day, month } = dateParts(this.selectedDate(), format, 'en-US');
    return `${weekday} ${day} ${month}`;
  });

  protected step(days: number): void {
    this.changeDate.emit(addDays(this.selectedDate(), days));
  }
}

import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DateTime } from 'luxon';
import { addDays } from '../../data/meeting-time';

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
    <h2 aria-live="polite" lang="en">{{ label() }}</h2>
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
      margin: 0;
      font-size: var(--pv-font-body);
    }
  `,
})
export class MeetingDatePickerComponent {
  readonly selectedDate = input.required<string>();
  readonly changeDate = output<string>();

  protected readonly label = computed(() =>
    DateTime.fromISO(this.selectedDate()).toFormat('EEEE d MMM', { locale: 'en-US' }),
  );

  protected step(days: number): void {
    this.changeDate.emit(addDays(this.selectedDate(), days));
  }
}

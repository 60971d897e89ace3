import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import type { AvailabilitySlot, MeetingTimeRange } from '../../data/meeting.model';
import {
  ownDaySegments,
  withAvailability,
  withChoices,
  type AvailabilityChoices,
  type MeetingTimeSegment,
} from '../../data/time-segments';
import { MeetingDatePickerComponent } from '../meeting-date-picker.component';
import { MeetingTimePickerComponent } from '../meeting-time-picker.component';

/** Where the user says, a day at a time, when others may book them. It draws exactly what would be saved. */
@Component({
  selector: 'pv-meeting-availability-tab',
  imports: [
    IonButton,
    IonToggle,
    LoadingSpinnerComponent,
    LoadStateComponent,
    MeetingDatePickerComponent,
    MeetingTimePickerComponent,
    TranslatePipe,
  ],
  templateUrl: './meeting-availability-tab.component.html',
  styleUrl: './meeting-availability-tab.component.scss',
})
export class MeetingAvailabilityTabComponent {
  readonly selectedDate = input.required<string>();
  readonly bookingHours = input.required<MeetingTimeRange>();
  /** Absent while the day has not been fetched. */
  readonly existingAvailability = input<AvailabilitySlot[]>();
  /** What the user has chosen since. */
  readonly choices = input.required<AvailabilityChoices>();
  readonly loading = input(false);

  readonly changeDate = output<string>();
  /** Only the times that the user has changed, or all of them with the switch. */
  readonly selectAvailability = output<MeetingTimeSegment[]>();
  readonly saveAvailability = output();

  protected readonly selectAll = linkedSignal({ source: this.selectedDate, computation: () => true });

  private readonly fetched = computed(() =>
    ownDaySegments(this.selectedDate(), this.bookingHours(), this.existingAvailability() ?? []),
  );
  protected readonly segments = computed(() => withChoices(this.fetched(), this.choices()));

  protected onAvailabilityToggleChange(isOn: boolean): void {
    this.selectAll.set(isOn);
    this.selectAvailability.emit(withAvailability(this.segments(), () => isOn));
  }

  // The arrows stay enabled while loading, or the keyboard would lose its place at every step.
  protected onChangeDate(date: string): void {
    if (!this.loading()) this.changeDate.emit(date);
  }
}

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

/**
 * Lets the user set when others can book meetings with them, one day at a time. Shows the day with its unsaved changes.
 */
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
  /** `undefined` until the day is loaded. */
  readonly existingAvailability = input<AvailabilitySlot[]>();
  /** The user's changes since the day was loaded. */
  readonly choices = input.required<AvailabilityChoices>();
  readonly loading = input(false);

  readonly changeDate = output<string>();
  /** Emits only the times that the user has changed, or all times if the user taps the switch. */
  readonly selectAvailability = output<MeetingTimeSegment[]>();
  readonly saveAvailability = output();

  protected readonly selectAll = linkedSignal({ source: this.selectedDate, computation: () => true });

  private readonly fetchedSegments = computed(() =>
    ownDaySegments(this.selectedDate(), this.bookingHours(), this.existingAvailability() ?? []),
  );
  protected readonly segments = computed(() => withChoices(this.fetchedSegments(), this.choices()));

  protected onAvailabilityToggleChange(isOn: boolean): void {
    this.selectAll.set(isOn);
    this.selectAvailability.emit(withAvailability(this.segments(), () => isOn));
  }

  // Ignores the arrow buttons while loading, instead of disabling them, so that keyboard users don't lose the focus.
  protected onChangeDate(date: string): void {
    if (!this.loading()) this.changeDate.emit(date);
  }
}

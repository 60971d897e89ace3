import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { fullName } from '@core/people/full-name';
import type { PersonInline } from '@core/people/person-inline.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { bookingHoursOn } from '../../data/meeting-time';
import type { AvailabilitySlot, MeetingId, MeetingTimeRange } from '../../data/meeting.model';
import { TimePickerGroupHeaderComponent } from '../group-header/group-header.component';
import { MeetingRangePickerComponent } from '../range-picker.component';
import { inviteesDaySegments, minutesIn, selectedSegments, withSelection } from '../range-selection';

/** Closes with the selected time, or with `undefined` if the form should keep its current time. */
@Component({
  selector: 'pv-time-picker-dialog',
  imports: [IonButton, MeetingRangePickerComponent, PersonIconComponent, TimePickerGroupHeaderComponent, TranslatePipe],
  templateUrl: './time-picker-dialog.component.html',
  styleUrl: './time-picker-dialog.component.scss',
})
export class TimePickerDialogComponent {
  readonly overlay = inject<OverlayRef<MeetingTimeRange>>(OverlayRef);
  private readonly config = toSignal(inject(MeetingBookingFacadeService).getMeetingConfig(), { requireSync: true });

  protected readonly fullName = fullName;

  readonly people = input.required<readonly PersonInline[]>();
  readonly selectedDate = input.required<string>();
  readonly availability = input.required<readonly AvailabilitySlot[]>();
  /** The time that is already selected in the form. */
  readonly previouslySelected = input<MeetingTimeRange>();
  /** The edited meeting's stored time, if it is on this date, and nobody has been added. */
  readonly existingTime = input<MeetingTimeRange>();
  readonly meetingId = input<MeetingId>();

  private readonly selection = linkedSignal(this.previouslySelected);
  /** The time that the user has selected in this dialog. `undefined` before the first tap. */
  protected readonly meetingTimes = signal<MeetingTimeRange | undefined>(undefined);

  protected readonly person = computed(() => (this.people().length === 1 ? this.people()[0] : undefined));
  protected readonly maxMeetingLength = computed(() => this.config().max_length ?? 0);

  private readonly daySegments = computed(() => {
    const date = this.selectedDate();
    return inviteesDaySegments({
      date,
      hours: bookingHoursOn(date, this.config()),
      slots: this.availability(),
      existingTime: this.existingTime(),
      meetingId: this.meetingId(),
    });
  });
  protected readonly segments = computed(() =>
    withSelection(this.daySegments(), this.selection(), this.maxMeetingLength()),
  );
  protected readonly selectedSegments = computed(() => selectedSegments(this.segments()));
  protected readonly minutesIn = minutesIn;

  protected setMeetingTimes(range: MeetingTimeRange | undefined): void {
    this.selection.set(range);
    this.meetingTimes.set(range);
  }
}

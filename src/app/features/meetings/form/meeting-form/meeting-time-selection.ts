import { DestroyRef, inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ToastService } from '@core/overlays/notifications/toast.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { finalize, merge, switchMap, takeUntil } from 'rxjs';
import type { AvailabilitySlot, MeetingRecord, MeetingTimeRange } from '../../data/meeting.model';
import { fieldValuesOf, endInstantOn } from '../meeting-field-values';
import { MeetingFormService } from '../meeting-form.service';
import { isTaken } from '../range-selection';
import type { MeetingFormContent } from './meeting-form-content';

/** Selects the meeting's time, based on when the invitees are free. Create it in a component's field initialiser. */
export class MeetingTimeSelection {
  private readonly destroyRef = inject(DestroyRef);
  private readonly meetingFormService = inject(MeetingFormService);
  private readonly toastService = inject(ToastService);

  /** `true` while the availability is loading or the time picker is open. */
  readonly isActive = signal(false);

  constructor(
    private readonly content: MeetingFormContent,
    private readonly existingMeeting: Signal<MeetingRecord | undefined>,
  ) {}

  /** Loads the people's availability for the date, then opens the time picker. */
  start(): void {
    const { people, date } = this.content.current();
    this.isActive.set(true);
    this.meetingFormService
      .getAvailability(people, date)
      .pipe(
        switchMap((availability) => this.openTimePicker(people, date, availability)),
        // Stops if the user changes the date, because the free times are only valid for the requested date.
        takeUntil(merge(this.content.restarted$, this.content.fields.controls.date.valueChanges)),
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.isActive.set(false)),
      )
      .subscribe({
        next: (time) => {
          if (time) this.content.fields.patchValue({ time });
        },
        error: (error: unknown) => this.toastService.errorUnlessShown(error),
      });
  }

  /** Opens the time picker. First clears the selected time if it is no longer available. */
  private openTimePicker(people: readonly PersonInline[], date: string, availability: readonly AvailabilitySlot[]) {
    const existingTime = this.existingTimeOn(date);
    const meetingId = this.existingMeeting()?.id;
    const { time } = this.content.current();
    if (time) {
      // If the user has changed the date, the selected time may have already passed on the new date.
      const isOver = date !== this.content.initial().date && Date.parse(endInstantOn(date, time)) <= Date.now();
      // A busy person can only be invited as part of a group.
      const isBusy = people.length === 1 && isTaken(time, { date, slots: availability, existingTime, meetingId });
      if (isOver || isBusy) this.content.fields.patchValue({ time: null });
    }
    return this.meetingFormService.openTimePickerDialog({
      people,
      availability,
      selectedDate: date,
      previouslySelected: this.content.current().time ?? undefined,
      existingTime,
      meetingId,
    });
  }

  /**
   * The existing meeting's time, if it is on that date. `undefined` if the user has added people, who may be busy at
   * that time.
   */
  private existingTimeOn(date: string): MeetingTimeRange | undefined {
    const { invited_users = [] } = this.existingMeeting() ?? {};
    const existing = fieldValuesOf(this.existingMeeting());
    const { people } = this.content.current();
    const areAllInvited = people.every(({ id }) => invited_users.some((invitee) => invitee.id === id));
    return existing.date === date && areAllInvited ? (existing.time ?? undefined) : undefined;
  }
}

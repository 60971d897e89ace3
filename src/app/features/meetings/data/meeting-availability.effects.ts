import { inject, Injectable } from '@angular/core';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { WriteQueue } from '@core/data/writing/write-queue';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { localDayKey } from '@core/util/time/local-day';
import { initialiseSidebar } from '@features/meetings/data/meeting-sidebar.action';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { map, mergeMap, of, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import {
  MeetingBookingActions as MeetingActions,
  MeetingBookingPageActions as PageActions,
} from './meeting-booking.actions';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingBookingSelectors } from './meeting-booking.selectors';
import { bookingHoursOn, dayWindowOf, prepareTimeSegmentsToSave } from './meeting-time';
import { ownDaySegments, unavailableRanges, withChoices } from './time-segments';

/** Loads and saves the user's own availability, one day at a time. */
@Injectable()
export class MeetingAvailabilityEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly api = inject(MeetingBookingApiService);
  private readonly toastService = inject(ToastService);
  private readonly app = inject(Store).selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly writes = new WriteQueue();
  private readonly dayAvailability = inject(Store).selectSignal(meetingBookingFeature.selectAvailability);
  private readonly config = inject(Store).selectSignal(MeetingBookingSelectors.selectConfig);

  readonly listenToDateChange$ = createEffect(() =>
    this.actions$.pipe(
      ofType(initialiseSidebar),
      switchMap(() =>
        this.actions$.pipe(
          ofType(MeetingActions.updateStoredAvailabilityDate),
          map(({ date }) => MeetingActions.getMyAvailability({ date })),
          startWith(MeetingActions.updateStoredAvailabilityDate({ date: this.initialDay() })),
          takeUntil(this.actions$.pipe(ofType(PageActions.leavePage))),
        ),
      ),
    ),
  );

  /** The day to show first: today, or the event's first day if the event hasn't started yet. */
  private initialDay(): string {
    return localDayKey(Math.max(Date.now(), Date.parse(this.app()?.start ?? '') || 0));
  }

  /**
   * Loads the user's availability on the selected day. Reloads it after the device was asleep or offline, because
   * another device may have changed it.
   */
  readonly getMyAvailability$ = createEffect(() =>
    readLive({
      on: [MeetingActions.getMyAvailability],
      until: [PageActions.leavePage],
      isUnannounced: true,
      read: ({ date }, app) =>
        this.writes
          .readUpToDate(this.api.getMyAvailability(app, dayWindowOf(date)))
          .pipe(map((availability) => MeetingActions.getMyAvailabilitySuccess({ availability }))),
      failure: (failure) => MeetingActions.getMyAvailabilityFailure(failure),
      suppressErrorToast: true,
    }),
  );

  /**
   * Fetches the day's availability, applies the user's changes and sends the whole day, because the server has no
   * partial update, and another device may have changed the day. Switching to another day also saves the previous day,
   * but without a toast.
   */
  readonly persistSavedAvailability$ = createEffect(() =>
    write({
      on: [MeetingActions.persistSavedAvailability, MeetingActions.changeAvailabilityTabDate],
      enqueue: true,
      queue: this.writes,
      send: (action, app) => {
        const isDateChange = 'date' in action;
        const done = isDateChange
          ? MeetingActions.updateStoredAvailabilityDate({ date: action.date })
          : MeetingActions.resetSelectedAvailability();
        const { selectedDate, selectedAvailability } = this.dayAvailability();
        if (!selectedAvailability) return of(done);

        const hours = bookingHoursOn(selectedDate, this.config());
        return this.api.getMyAvailability(app, dayWindowOf(selectedDate)).pipe(
          switchMap((slots) => {
            const segments = withChoices(ownDaySegments(selectedDate, hours, slots), selectedAvailability);
            const { availability, ...window } = prepareTimeSegmentsToSave(selectedDate, unavailableRanges(segments));
            return this.api.updateMyAvailability(app, availability, window).pipe(
              tap(() => {
                if (!isDateChange) this.toastService.success('MEETINGS_AVAILABILITY_UPDATE_SUCCESS');
              }),
              mergeMap((): Action[] => {
                const shown = this.dayAvailability();
                if (shown.selectedAvailability === selectedAvailability)
                  return [MeetingActions.getMyAvailabilitySuccess({ availability: slots }), done];
                // Otherwise, the user has left the page during the save. If the reopened page shows the same day, that
                // day is reloaded, because its data may be from before the save. The user's new changes stay unsaved.
                return shown.selectedDate === selectedDate
                  ? [MeetingActions.getMyAvailability({ date: selectedDate })]
                  : [];
              }),
            );
          }),
        );
      },
      failure: MeetingActions.persistSavedAvailabilityFailure,
      suppressErrorToast: true,
    }),
  );
}

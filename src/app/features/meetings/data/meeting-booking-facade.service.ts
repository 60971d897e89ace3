import { inject, Service } from '@angular/core';
import { StoreFacade } from '@core/store/store-facade';
import { Actions, ofType } from '@ngrx/effects';
import type { ActionCreator } from '@ngrx/store';
import { map } from 'rxjs';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingBookingSelectors } from './meeting-booking.selectors';
import { bookingHoursOn } from './meeting-time';
import type { MeetingCategory } from './meeting.model';

@Service()
export class MeetingBookingFacadeService extends StoreFacade {
  private readonly actions$ = inject<Actions>(Actions);

  actionOfType<Creators extends ActionCreator[]>(...creators: Creators) {
    return this.actions$.pipe(ofType(...creators));
  }

  getMeetingList(status: MeetingCategory) {
    return this.store.select(MeetingBookingSelectors.listView[status]);
  }

  getAvailability() {
    return this.store.select(MeetingBookingSelectors.selectAvailabilityView);
  }

  getAvailableTags() {
    return this.store.select(meetingBookingFeature.selectAvailableTags);
  }

  getAvailableLocations() {
    return this.store.select(meetingBookingFeature.selectLocations);
  }

  getMeetingConfig() {
    return this.store.select(meetingBookingFeature.selectConfig);
  }

  /** The local times between which meetings may be booked on that date. */
  getBookingHours(date: string) {
    return this.getMeetingConfig().pipe(map((config) => bookingHoursOn(date, config)));
  }

  getIsSending() {
    return this.store.select(meetingBookingFeature.selectSending);
  }
}

import { inject, Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { Actions, ofType } from '@ngrx/effects';
import type { ActionCreator } from '@ngrx/store';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingBookingSelectors } from './meeting-booking.selectors';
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
    return this.store.select(MeetingBookingSelectors.selectConfig);
  }
}

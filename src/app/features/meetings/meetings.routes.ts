import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { MeetingAvailabilityEffects } from './data/meeting-availability.effects';
import { MeetingBookingEffects } from './data/meeting-booking.effects';
import { meetingBookingFeature } from './data/meeting-booking.reducer';
import { MeetingCommandsEffects } from './data/meeting-commands.effects';
import { MeetingBookingPageComponent } from './pages/meeting-booking-page/meeting-booking-page.component';

export const MEETING_BOOKING_ROUTES: Routes = [
  {
    path: '',
    component: MeetingBookingPageComponent,
    providers: [
      provideState(meetingBookingFeature),
      provideEffects(MeetingBookingEffects, MeetingCommandsEffects, MeetingAvailabilityEffects),
    ],
  },
];

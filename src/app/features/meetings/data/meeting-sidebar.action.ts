import { createAction } from '@ngrx/store';

/**
 * Dispatched each time the meeting booking guard lets the user in. Its type contains two spaces, like the types of
 * `MeetingBookingActions`.
 */
export const initialiseSidebar = createAction('[Meeting Booking]  Initialise sidebar');

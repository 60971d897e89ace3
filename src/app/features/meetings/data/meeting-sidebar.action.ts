import { createAction } from '@ngrx/store';

/**
 * Dispatched each time the meeting booking guard lets the user in. Like `MeetingBookingActions`, has two blanks in its
 * type.
 */
export const initialiseSidebar = createAction('[Meeting Booking]  Initialise sidebar');

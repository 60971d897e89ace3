import { createAction } from '@ngrx/store';

/** Dispatched each time the meeting booking guard lets the user in. The type has two blanks, like its siblings. */
export const initialiseSidebar = createAction('[Meeting Booking]  Initialise sidebar');

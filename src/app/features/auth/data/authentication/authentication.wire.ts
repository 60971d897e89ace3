/** The analytics event for a logged-in user entering an event. */
export const LOGGED_IN_EVENT = 'ENTER_LOGGEDIN_USER';

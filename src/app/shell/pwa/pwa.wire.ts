/** The type of the event that reports that the service worker has downloaded a new build. */
export const VERSION_READY = 'VERSION_READY';
/** The type of the event that reports that the service worker has checked for a new build and found none. */
export const NO_NEW_VERSION = 'NO_NEW_VERSION_DETECTED';

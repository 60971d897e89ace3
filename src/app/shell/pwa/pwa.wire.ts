/** The service worker has downloaded a new build. */
export const VERSION_READY = 'VERSION_READY';
/** The service worker has checked for a new build, and found none. */
export const NO_NEW_VERSION = 'NO_NEW_VERSION_DETECTED';

/** The service worker's notice that a new build has been downloaded. */
export const VERSION_READY = 'VERSION_READY';
/** Its notice that a check has found none. */
export const NO_NEW_VERSION = 'NO_NEW_VERSION_DETECTED';

/** The service worker's notice that a new build has been downloaded. */
export const VERSION_READY = 'VERSION_READY';

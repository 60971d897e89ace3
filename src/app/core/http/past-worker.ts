/** Has the service worker leave a request alone, so that its answer is never an old one. */
export const PAST_WORKER = { 'ngsw-bypass': 'true' };

/** Has the service worker leave a request alone, so that its answer is never an old one. */
export const BYPASS_WORKER = { 'ngsw-bypass': 'true' };

/** The same in the address, for a server that allows no such header. */
export const BYPASS_WORKER_PARAM = 'ngsw-bypass';

/** Makes the service worker ignore a request, so that the response never comes from its cache. */
export const BYPASS_WORKER = { 'ngsw-bypass': 'true' };

/** The query parameter with the same effect as `BYPASS_WORKER`, for servers that don't allow the header. */
export const BYPASS_WORKER_PARAM = 'ngsw-bypass';

import type { HttpInterceptorFn } from '@angular/common/http';
import { isApiUrl } from '@core/api/http/api-urls';

/**
 * Makes requests for data bypass the browser's cache. With the cache, Chromium delays a request until an identical
 * request has its response, however long that takes. A reopened tab would also get outdated responses.
 */
export const bypassCacheInterceptor: HttpInterceptorFn = (request, next) =>
  next(request.method === 'GET' && isApiUrl(request.url) ? request.clone({ cache: 'no-store' }) : request);

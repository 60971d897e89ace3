import type { HttpInterceptorFn } from '@angular/common/http';
import { isApiUrl } from '@core/api/http/api-urls';

/**
 * Reads without the browser's cache. Chromium lets a question wait there for the answer to the same one, however long that
 * takes, and fills a tab that is opened again with the answers of its last time.
 */
export const bypassCacheInterceptor: HttpInterceptorFn = (request, next) =>
  next(request.method === 'GET' && isApiUrl(request.url) ? request.clone({ cache: 'no-store' }) : request);

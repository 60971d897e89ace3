import type { HttpInterceptorFn } from '@angular/common/http';
import { isApiUrl } from '@core/api/http/api-urls';

/**
 * Reads without the browser's cache. With it, Chromium holds back a request until an identical one has its response,
 * however long that takes. It also gives a reopened tab its old responses.
 */
export const bypassCacheInterceptor: HttpInterceptorFn = (request, next) =>
  next(request.method === 'GET' && isApiUrl(request.url) ? request.clone({ cache: 'no-store' }) : request);

import type { HttpEvent, HttpInterceptorFn } from '@angular/common/http';
import { pathBelowApi } from '@core/api/http/api-urls';
import { isRepeatable } from '@core/api/http/hedging.interceptor';
import { defer, ReplaySubject } from 'rxjs';

/** Completes a write request even if its subscriber unsubscribes, because leaving a page must not cancel a save. */
export const finishWritesInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.method === 'GET' || isRepeatable(request) || pathBelowApi(request.url) === undefined)
    return next(request);
  return defer(() => {
    const response$ = new ReplaySubject<HttpEvent<unknown>>();
    next(request).subscribe(response$);
    return response$;
  });
};

import type { HttpEvent, HttpInterceptorFn } from '@angular/common/http';
import { pathBelowApi } from '@core/api/http/api-urls';
import { isRepeatable } from '@core/api/http/hedging.interceptor';
import { defer, ReplaySubject } from 'rxjs';

/** Lets a change reach the server even when nobody waits for its answer any more: leaving must not take back a save. */
export const finishWritesInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.method === 'GET' || isRepeatable(request) || pathBelowApi(request.url) === undefined)
    return next(request);
  return defer(() => {
    const answer = new ReplaySubject<HttpEvent<unknown>>();
    next(request).subscribe(answer);
    return answer;
  });
};

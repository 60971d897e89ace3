import type { HttpEvent, HttpInterceptorFn } from '@angular/common/http';
import { defer, ReplaySubject } from 'rxjs';
import { pathBelowApi } from '../api/api-urls';
import { isQuestion } from './first-answer.interceptor';

/** Lets a change reach the server even when nobody waits for its answer any more: leaving must not take back a save. */
export const finishWritesInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.method === 'GET' || isQuestion(request) || pathBelowApi(request.url) === undefined) return next(request);
  return defer(() => {
    const answer = new ReplaySubject<HttpEvent<unknown>>();
    next(request).subscribe(answer);
    return answer;
  });
};

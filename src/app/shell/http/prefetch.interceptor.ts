import { HttpHeaders, HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { takePrefetchedResponse } from '@core/api/prefetch/prefetched-responses';
import { from, of, switchMap } from 'rxjs';

/** Takes the answer that the host page's first script has asked for, if it was the same question. */
export const prefetchInterceptor: HttpInterceptorFn = (request, next) => {
  const { headers, method, urlWithParams: url } = request;
  const early =
    method === 'GET'
      ? takePrefetchedResponse(url, headers.get('Accept-Language'), headers.get('Authorization'))
      : undefined;
  if (!early) return next(request);
  return ('then' in early ? from(early) : of(early)).pipe(
    switchMap((answer) =>
      answer
        ? of(new HttpResponse({ ...answer, headers: new HttpHeaders(new Headers(answer.headers)), url }))
        : next(request),
    ),
  );
};

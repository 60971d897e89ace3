import { HttpHeaders, HttpResponse, type HttpInterceptorFn } from '@angular/common/http';
import { takePrefetchedResponse } from '@core/api/prefetch/prefetched-responses';
import { from, of, switchMap } from 'rxjs';

/** Uses the response that `src/early.ts` has prefetched for the same URL, language and token. */
export const prefetchInterceptor: HttpInterceptorFn = (request, next) => {
  const { headers, method, urlWithParams: url } = request;
  const prefetched =
    method === 'GET'
      ? takePrefetchedResponse(url, headers.get('Accept-Language'), headers.get('Authorization'))
      : undefined;
  if (!prefetched) return next(request);
  return ('then' in prefetched ? from(prefetched) : of(prefetched)).pipe(
    switchMap((response) =>
      response
        ? of(new HttpResponse({ ...response, headers: new HttpHeaders(new Headers(response.headers)), url }))
        : next(request),
    ),
  );
};

import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { throwError, timeout } from 'rxjs';

const LONGEST_SILENCE_MS = 20_000;
/** They change nothing that a second request could do twice. */
const READS_BY_POST = /\/(chat-login|check-email|group-slots|signature)\/$/;

/** A read whose answer does not come counts as lost, or whoever waits for it would wait for ever. A slow one is let come. */
export const silenceInterceptor: HttpInterceptorFn = (request, next) =>
  request.method === 'GET' || READS_BY_POST.test(request.url)
    ? next(request.clone({ reportDownloadProgress: true })).pipe(
        timeout({
          each: LONGEST_SILENCE_MS,
          with: () => throwError(() => new HttpErrorResponse({ url: request.urlWithParams, statusText: 'No answer' })),
        }),
      )
    : next(request);

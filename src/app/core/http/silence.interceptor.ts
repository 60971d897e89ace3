import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { throwError, timeout } from 'rxjs';

const LONGEST_SILENCE_MS = 20_000;
/** They do no harm when sent twice. The token of a single sign-on counts once, and is not sent again. */
const READS_BY_POST = /\/(auth\/login|chat-login|check-email|exchange-token|group-slots|signature|verify-passcode)\/$/;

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

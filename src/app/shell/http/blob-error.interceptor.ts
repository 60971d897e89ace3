import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { catchError, from, switchMap, throwError } from 'rxjs';

/** If a request for a file fails, its error has a Blob as body. Replaces the Blob with the parsed body. */
export const blobErrorInterceptor: HttpInterceptorFn = (request, next) =>
  next(request).pipe(
    catchError((error: unknown) => {
      if (!(error instanceof HttpErrorResponse && error.error instanceof Blob)) throw error;
      return from(error.error.text()).pipe(
        switchMap((text) => throwError(() => Object.assign(error, { error: readBody(text) }))),
      );
    }),
  );

/** Parses the text as JSON. Returns the text unchanged if it isn't JSON, such as a proxy's error page. */
function readBody(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

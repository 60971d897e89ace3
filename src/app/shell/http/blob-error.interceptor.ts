import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { catchError, from, switchMap, throwError } from 'rxjs';

/** Where a file was asked for, a refusal comes as a file too. This gives it the body that any other refusal has. */
export const blobErrorInterceptor: HttpInterceptorFn = (request, next) =>
  next(request).pipe(
    catchError((error: unknown) => {
      if (!(error instanceof HttpErrorResponse && error.error instanceof Blob)) throw error;
      return from(error.error.text()).pipe(
        switchMap((text) => throwError(() => Object.assign(error, { error: readBody(text) }))),
      );
    }),
  );

/** A proxy on the way answers with a page of its own. */
function readBody(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import type { ApiErrorBody } from '@core/api/http/api.model';
import { IS_REJECTION_EXPECTED } from '@core/api/http/rejection-expected';
import { markErrorShown } from '@core/api/http/shown-errors';
import { ErrorDialogsService } from '@core/overlays/dialogs/error-dialogs.service';
import { catchError, concat, ignoreElements, throwError } from 'rxjs';

/** Shows the server's error message in a dialog. The caller gets the error after the user has closed the dialog. */
export const errorDialogInterceptor: HttpInterceptorFn = (request, next) => {
  const dialogs = inject(ErrorDialogsService);
  return next(request).pipe(
    catchError((error: unknown) => {
      if (!(error instanceof HttpErrorResponse)) throw error;
      const messages = (error.error as ApiErrorBody | null | undefined)?.non_field_errors;
      if (!messages || request.context.get(IS_REJECTION_EXPECTED)) return throwError(() => error);
      markErrorShown(error);
      const message = Array.isArray(messages) ? messages[0] : messages;
      return concat(
        dialogs.show(message).pipe(ignoreElements()),
        throwError(() => error),
      );
    }),
  );
};

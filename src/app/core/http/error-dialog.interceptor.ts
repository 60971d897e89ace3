import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, concat, ignoreElements, throwError } from 'rxjs';
import type { ApiErrorBody } from '../api/api.model';
import { markAnnounced } from './announced-errors';
import { ErrorDialogsService } from './error-dialogs.service';
import { REFUSAL_ANSWERS } from './may-be-refused';

/** Shows the server's own message. The caller learns of the error once the user has closed the dialog. */
export const errorDialogInterceptor: HttpInterceptorFn = (request, next) => {
  const dialogs = inject(ErrorDialogsService);
  return next(request).pipe(
    catchError((error: unknown) => {
      if (!(error instanceof HttpErrorResponse)) throw error;
      const messages = (error.error as ApiErrorBody | null | undefined)?.non_field_errors;
      if (!messages || request.context.get(REFUSAL_ANSWERS)) return throwError(() => error);
      markAnnounced(error);
      const message = Array.isArray(messages) ? messages[0] : messages;
      return concat(
        dialogs.show(message).pipe(ignoreElements()),
        throwError(() => error),
      );
    }),
  );
};

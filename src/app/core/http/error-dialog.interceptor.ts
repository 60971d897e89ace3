import { HttpErrorResponse, type HttpInterceptorFn } from '@angular/common/http';
import { inject, InjectionToken, Injector } from '@angular/core';
import { catchError, concat, ignoreElements, throwError, type Observable } from 'rxjs';
import type { ApiErrorBody } from '../api/api.model';
import { DialogService } from '../dialogs/dialog.service';
import { markAnnounced } from './announced-errors';

/** By message. A dialog's stream is shared while it is open, so requests refused together stack no twins. */
const DIALOGS = new InjectionToken('Error dialogs', {
  factory: () => new Map<string | undefined, Observable<unknown>>(),
});

/** Shows the server's own message. The caller learns of the error once the user has closed the dialog. */
export const errorDialogInterceptor: HttpInterceptorFn = (request, next) => {
  // Dialogs need the translations, which are themselves fetched through this chain.
  const injector = inject(Injector);
  return next(request).pipe(
    catchError((error: unknown) => {
      if (!(error instanceof HttpErrorResponse)) throw error;
      const messages = (error.error as ApiErrorBody | null | undefined)?.non_field_errors;
      if (!messages) return throwError(() => error);
      markAnnounced(error);
      const message = Array.isArray(messages) ? messages[0] : messages;
      const dialogs = injector.get(DIALOGS);
      const dialog$ = dialogs.get(message) ?? injector.get(DialogService).showError({ message });
      dialogs.set(message, dialog$);
      return concat(
        dialog$.pipe(ignoreElements()),
        throwError(() => error),
      );
    }),
  );
};

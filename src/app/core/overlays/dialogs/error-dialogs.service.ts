import { computed, inject, Injector, Service, signal } from '@angular/core';
import { catchError, defer, EMPTY, finalize, type Observable } from 'rxjs';
import { ToastService } from '../notifications/toast.service';
import { DialogService } from './dialog.service';

/** Shows the server's error messages in dialogs. */
@Service()
export class ErrorDialogsService {
  // Injects `DialogService` only on use, to avoid a circular dependency. Dialogs need translations, whose requests pass
  // through the interceptors that use this service.
  private readonly injector = inject(Injector);
  /** The dialog for each message. Requests that are rejected with the same message share it while it is open. */
  private readonly dialogs = new Map<string | undefined, Observable<unknown>>();
  private readonly waitingRequestCount = signal(0);

  /** Whether an error dialog is open. The request's caller doesn't receive the error until the dialog is closed. */
  readonly isErrorOpen = computed(() => this.waitingRequestCount() > 0);

  show(message: string | undefined): Observable<unknown> {
    const dialog$ = this.dialogs.get(message) ?? this.injector.get(DialogService).showError({ message });
    this.dialogs.set(message, dialog$);
    return defer(() => {
      this.waitingRequestCount.update((count) => count + 1);
      return dialog$.pipe(
        // The caller must get the request's own error, even if the dialog's code fails to load.
        catchError((dialogError: unknown) => {
          console.warn(dialogError);
          this.injector.get(ToastService).error(message);
          return EMPTY;
        }),
        finalize(() => this.waitingRequestCount.update((count) => count - 1)),
      );
    });
  }
}

import { computed, inject, Injector, Service, signal } from '@angular/core';
import { catchError, defer, EMPTY, finalize, type Observable } from 'rxjs';
import { ToastService } from '../notifications/toast.service';
import { DialogService } from './dialog.service';

/** The dialogs that show the server's own messages. */
@Service()
export class ErrorDialogsService {
  // Dialogs need the translations, which are themselves fetched through the interceptors.
  private readonly injector = inject(Injector);
  /** The dialog for each message. Requests that are refused together share it while it is open. */
  private readonly dialogs = new Map<string | undefined, Observable<unknown>>();
  private readonly openCount = signal(0);

  /** Whether the dialog of a refusal is open. Until it is closed, the request looks unanswered to whoever sent it. */
  readonly isErrorOpen = computed(() => this.openCount() > 0);

  show(message: string | undefined): Observable<unknown> {
    const dialog$ = this.dialogs.get(message) ?? this.injector.get(DialogService).showError({ message });
    this.dialogs.set(message, dialog$);
    return defer(() => {
      this.openCount.update((count) => count + 1);
      return dialog$.pipe(
        // The caller has to hear of the refusal, not that the dialog's code was lost.
        catchError((dialogError: unknown) => {
          console.warn(dialogError);
          this.injector.get(ToastService).error(message);
          return EMPTY;
        }),
        finalize(() => this.openCount.update((count) => count - 1)),
      );
    });
  }
}

import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { exhaustMap, map, of, Subject } from 'rxjs';

/**
 * Returns a function that calls `proceed`, but first asks for confirmation if an answer is unsent. Use it for steps
 * after which the answer can't be sent any more. A double tap shows only one dialog.
 */
export function injectUnsentAnswerConfirmation(message: string): (isUnsent: boolean, proceed: () => void) => void {
  const dialogs = inject(DialogService);
  const requests$ = new Subject<{ isUnsent: boolean; proceed: () => void }>();
  requests$
    .pipe(
      exhaustMap(({ isUnsent, proceed }) => {
        const confirmed$ = isUnsent ? dialogs.showConfirm({ message }) : of(true);
        return confirmed$.pipe(map(() => proceed));
      }),
      takeUntilDestroyed(),
    )
    .subscribe((proceed) => proceed());
  return (isUnsent, proceed) => requests$.next({ isUnsent, proceed });
}

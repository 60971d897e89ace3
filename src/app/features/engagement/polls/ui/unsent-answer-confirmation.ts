import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { exhaustMap, map, of, Subject } from 'rxjs';

/**
 * Returns a function that calls `proceed`. If `isUnsent` is set, the function first asks for confirmation. Use it for
 * steps after which the user can no longer send the answer. A double tap opens only one dialog.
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

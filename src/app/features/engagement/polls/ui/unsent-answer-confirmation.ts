import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { exhaustMap, map, of, Subject } from 'rxjs';

/**
 * For a step after which an unsent answer can't be sent any more. Returns a function that takes the step, after a
 * confirmation if there is such an answer. A double tap shows only one.
 */
export function injectUnsentAnswerConfirmation(message: string): (isUnsent: boolean, proceed: () => void) => void {
  const dialogs = inject(DialogService);
  const steps$ = new Subject<{ isUnsent: boolean; proceed: () => void }>();
  steps$
    .pipe(
      exhaustMap(({ isUnsent, proceed }) => {
        const confirmed$ = isUnsent ? dialogs.showConfirm({ message }) : of(true);
        return confirmed$.pipe(map(() => proceed));
      }),
      takeUntilDestroyed(),
    )
    .subscribe((proceed) => proceed());
  return (isUnsent, proceed) => steps$.next({ isUnsent, proceed });
}

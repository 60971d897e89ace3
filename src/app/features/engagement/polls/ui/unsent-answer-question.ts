import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { exhaustMap, map, of, Subject } from 'rxjs';

/**
 * For a step after which an entered answer can no longer be sent. If there is such an answer, the user is asked first,
 * and only once after a double tap.
 */
export function injectUnsentAnswerQuestion(message: string): (isUnsent: boolean, goOn: () => void) => void {
  const dialogs = inject(DialogService);
  const steps$ = new Subject<{ isUnsent: boolean; goOn: () => void }>();
  steps$
    .pipe(
      exhaustMap(({ isUnsent, goOn }) => {
        const mayGoOn$ = isUnsent ? dialogs.showConfirm({ message }) : of(true);
        return mayGoOn$.pipe(map(() => goOn));
      }),
      takeUntilDestroyed(),
    )
    .subscribe((goOn) => goOn());
  return (isUnsent, goOn) => steps$.next({ isUnsent, goOn });
}

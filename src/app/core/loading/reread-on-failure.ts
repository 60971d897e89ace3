import { effect, inject, type Resource } from '@angular/core';
import { ToastService } from '../notifications/toast.service';
import { FailedReads } from './failed-reads.service';

/** For what a component reads as a resource: a failure is told once, unless `quiet`, and the resource is read again. */
export function rereadOnFailure(
  resource: Pick<Resource<unknown>, 'error'> & { reload: () => unknown },
  { quiet = false } = {},
): void {
  const failedReads = inject(FailedReads);
  const toasts = inject(ToastService);
  let failures = 0;
  let isAsked = true;
  effect((onCleanup) => {
    const error = resource.error();
    if (!error) return;
    if (isAsked && !quiet) toasts.errorUnlessAnnounced(error);
    const next = failedReads.nextTry(error, ++failures).subscribe((asked) => {
      isAsked = asked;
      resource.reload();
    });
    onCleanup(() => next.unsubscribe());
  });
}

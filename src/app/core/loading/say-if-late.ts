import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { EMPTY, type Observable } from 'rxjs';
import { NoAnswerYet } from '../http/http-status';
import { ToastService } from '../notifications/toast.service';
import { FailedReads } from './failed-reads.service';

/**
 * For what is read before a page can open, as in a guard. If that takes long, the page on show says so. The next one
 * opens all the same, unless the user has gone elsewhere.
 */
export function injectSayIfLate(): <Answer>(read$: Observable<Answer>) => Observable<Answer> {
  const failedReads = inject(FailedReads);
  const router = inject(Router);
  const toasts = inject(ToastService);
  return (read$) =>
    failedReads.patiently(read$, () => {
      if (router.lastSuccessfulNavigation()) toasts.errorUnlessAnnounced(new NoAnswerYet());
      return EMPTY;
    });
}

import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { injectText } from '@core/app/i18n/text';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { RouterSelectors } from '@core/routing/router.selectors';
import { Store } from '@ngrx/store';
import { outcomeOf, pointsScored, type CodeOutcome } from './code-submission';
import type { CodeSubmissionResult } from './gamification.model';

const TEXTS: Record<Exclude<CodeOutcome, 'correct'>, { title: string; message: string }> = {
  incorrect: { title: 'GAMIFICATION_INCORRECT_CAPS', message: 'GAMIFICATION_INCORRECT_CODE_MESSAGE' },
  attemptLimit: {
    title: 'GAMIFICATION_ATTEMPT_LIMIT_EXCEEDED',
    message: 'GAMIFICATION_ATTEMPT_LIMIT_EXCEEDED_MESSAGE',
  },
  unauthorised: { title: 'GAMIFICATION_UNAUTHORISED', message: 'GAMIFICATION_UNAUTHORISED_MESSAGE' },
  error: { title: 'GAMIFICATION_ERROR', message: 'GAMIFICATION_ERROR_MESSAGE' },
};

/**
 * Shows a code's outcome as a toast, instead of opening a page, if the user has left the code's page or is entering
 * another code.
 */
@Service()
export class LateOutcomeService {
  private readonly router = inject(Router);
  private readonly routeParams = inject(Store).selectSignal(RouterSelectors.selectRouteParams);
  private readonly toasts = inject(ToastService);
  private readonly text = injectText();

  /**
   * Shows the toast and returns `true` if the page of the challenge or module is no longer open, or if `isBusy` is set.
   * Otherwise returns `false`, and the caller must show the outcome on the page. Set `isBusy` while the user is
   * entering another code.
   */
  showToastIfUserLeft(result: CodeSubmissionResult, routeParam: string, id: number, isBusy = false): boolean {
    const isLeaving = !!this.router.currentNavigation();
    const isLate = isBusy || isLeaving || parseId(this.routeParams()[routeParam]) !== id;
    if (isLate) this.showToast(result);
    return isLate;
  }

  private showToast(result: CodeSubmissionResult): void {
    const outcome = outcomeOf(result);
    if (outcome === 'correct') {
      const count = pointsScored(result);
      const [gained, points] = ['GAMIFICATION_COMPLETED_CHALLENGE_MESSAGE', 'GAMIFICATION_POINTS_LOWERCASE'].map(
        (key) => this.text(key, { count }),
      );
      this.toasts.success(`${gained} ${count} ${points}`, { title: 'GAMIFICATION_CONGRATULATION' });
    } else {
      const { title, message } = TEXTS[outcome];
      this.toasts.error(message, { title });
    }
  }
}

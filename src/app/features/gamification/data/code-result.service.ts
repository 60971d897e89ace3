import type { HttpResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { isOutcomeUnknown, sendOrFind } from '@core/data/writing/send-or-find';
import { Store } from '@ngrx/store';
import { defer, EMPTY, map, of, tap, type Observable } from 'rxjs';
import { injectCodeDrafts, type CodeTarget } from './code-drafts';
import { outcomeOf, resultFromResponse, resultFromCompletions, resultFromError } from './code-submission';
import { GamificationApiService } from './gamification-api.service';
import type { Challenge, ChallengeCompletion, CodeResponseBody, CodeSubmissionResult } from './gamification.model';
import { gamificationFeature } from './gamification.reducer';

/**
 * Finds out whether a code was right. If the response was lost, checks which challenges were completed since the code
 * was sent.
 */
@Service()
export class CodeResultService {
  private readonly api = inject(GamificationApiService);
  private readonly drafts = injectCodeDrafts();
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly state = inject(Store).selectSignal(gamificationFeature.selectGamificationState);

  /** The last code request for each target. */
  private readonly lastRequests = new Map<CodeTarget, Observable<unknown>>();

  /**
   * Emits the result of a code that is submitted for `challenges`. If the outcome stays unknown, the code stays in its
   * field. Completes without a result if the response is lost and another code has been sent since, because that code
   * may have completed the challenges.
   */
  getResult(
    appName: string,
    target: CodeTarget,
    response$: Observable<HttpResponse<CodeResponseBody>>,
    challenges: readonly Challenge[],
  ): Observable<CodeSubmissionResult> {
    const sentCode = this.state().unresolvedCodes[target];
    this.lastRequests.set(target, response$);
    const isLast = () => this.lastRequests.get(target) === response$;
    const settle = (result: CodeSubmissionResult) => {
      if (outcomeOf(result) !== 'error') this.drafts.onSaved(target, sentCode?.code ?? '', '');
    };
    return sendOrFind(
      response$.pipe(map(resultFromResponse)),
      defer(() => (isLast() ? this.findScored(appName, challenges, sentCode?.completedBefore) : EMPTY)),
      // Also checks the completed challenges after a rejected retry, because the server rejects a code that has already
      // scored.
      (error) => isOutcomeUnknown(error) || (isLast() && !!sentCode?.isRepeated),
    ).pipe(tap({ next: settle, error: (error: unknown) => settle(resultFromError(error)) }));
  }

  private findScored(
    appName: string,
    challenges: readonly Challenge[],
    before?: readonly ChallengeCompletion[],
  ): Observable<CodeSubmissionResult | undefined> {
    const person = this.person();
    if (!person) return of(undefined);
    return this.api
      .getChallengeCompletions(appName, person.user)
      .pipe(map((completions) => resultFromCompletions(challenges, before ?? completions, completions)));
  }
}

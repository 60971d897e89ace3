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
 * Finds out whether a code has scored. If the response was lost, checks which challenges were completed since the code
 * was sent.
 */
@Service()
export class CodeResultService {
  private readonly api = inject(GamificationApiService);
  private readonly drafts = injectCodeDrafts();
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly state = inject(Store).selectSignal(gamificationFeature.selectGamificationState);

  /** The last request for each target. */
  private readonly lastSent = new Map<CodeTarget, Observable<unknown>>();

  /**
   * `challenges` are the challenges that the code is submitted for. A code with an unknown outcome stays in its field. If the response was lost and another code was sent since, completes without a result, because the other code may have
   * completed the challenges.
   */
  getResult(
    appName: string,
    target: CodeTarget,
    response$: Observable<HttpResponse<CodeResponseBody>>,
    challenges: readonly Challenge[],
  ): Observable<CodeSubmissionResult> {
    const sent = this.state().unresolvedCodes[target];
    this.lastSent.set(target, response$);
    const isLast = () => this.lastSent.get(target) === response$;
    const settle = (result: CodeSubmissionResult) => {
      if (outcomeOf(result) !== 'error') this.drafts.onSaved(target, sent?.code ?? '', '');
    };
    return sendOrFind(
      response$.pipe(map(resultFromResponse)),
      defer(() => (isLast() ? this.findScored(appName, challenges, sent?.completedBefore) : EMPTY)),
      // Also checks after a rejected retry, because the server rejects a code that has scored already.
      (error) => isOutcomeUnknown(error) || (isLast() && !!sent?.isRepeated),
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

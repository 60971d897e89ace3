import { HttpErrorResponse, HttpStatusCode, type HttpResponse } from '@angular/common/http';
import { catchError, map, of, type Observable } from 'rxjs';
import type { CodeAnswer, CodeSubmissionResult, WrongCode } from './gamification.model';

export type CodeOutcome = 'correct' | 'incorrect' | 'attemptLimit' | 'unauthorised' | 'error';

const OUTCOMES = new Map<number, CodeOutcome>([
  [HttpStatusCode.Ok, 'correct'],
  [HttpStatusCode.Unauthorized, 'unauthorised'],
  [HttpStatusCode.UnprocessableEntity, 'incorrect'],
]);

/** A refused code is an answer too, so this never fails. */
export function toSubmissionResult(request: Observable<HttpResponse<CodeAnswer>>): Observable<CodeSubmissionResult> {
  return request.pipe(
    map(({ status, body }) => ({ status, body, error: null })),
    catchError((failure: unknown) => {
      // A 200 that cannot be read, such as a wifi portal's page, is no answer.
      const refused = failure instanceof HttpErrorResponse && failure.status >= 400;
      return of({
        status: refused ? failure.status : 0,
        body: null,
        error: refused ? (failure.error as WrongCode | null) : null,
      });
    }),
  );
}

export function outcomeOf({ status, error }: CodeSubmissionResult): CodeOutcome {
  const outcome = OUTCOMES.get(status) ?? 'error';
  return outcome === 'incorrect' && error?.last_attempt ? 'attemptLimit' : outcome;
}

export function pointsScored({ body }: CodeSubmissionResult): number {
  return [body ?? []].flat().reduce((sum, { points_scored }) => sum + points_scored, 0);
}

/** The navigation state that carries a result to the response page. */
export function resultState(result: CodeSubmissionResult): { response: string } {
  return { response: JSON.stringify(result) };
}

export function resultFromState(state: Record<string, unknown> | undefined): CodeSubmissionResult | undefined {
  const text = state?.['response'];
  if (typeof text !== 'string') return undefined;
  try {
    const result = JSON.parse(text) as Partial<CodeSubmissionResult> | null;
    return typeof result?.status === 'number'
      ? { body: null, error: null, ...result, status: result.status }
      : undefined;
  } catch (error) {
    console.warn('The result of a code could not be read.', error);
    return undefined;
  }
}

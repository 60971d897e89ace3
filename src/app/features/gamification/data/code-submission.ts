import { HttpErrorResponse, type HttpResponse } from '@angular/common/http';
import type {
  Challenge,
  ChallengeCompletion,
  CodeResponseBody,
  CodeSubmissionResult,
  WrongCode,
} from './gamification.model';

export type CodeOutcome = 'correct' | 'incorrect' | 'attemptLimit' | 'unauthorised' | 'error';

const OUTCOMES = new Map<number, CodeOutcome>([
  [200, 'correct'],
  [401, 'unauthorised'],
  [422, 'incorrect'],
]);

export function resultFromResponse({ status, body }: HttpResponse<CodeResponseBody>): CodeSubmissionResult {
  return { status, body, error: null };
}

/**
 * Returns the status and body of a 4xx or 5xx response. Any other failure counts as no response (status 0), even an
 * unreadable 200 response, such as the login page of a wifi network.
 */
export function resultFromError(failure: unknown): CodeSubmissionResult {
  return failure instanceof HttpErrorResponse && failure.status >= 400
    ? { status: failure.status, body: null, error: failure.error as WrongCode | null }
    : { status: 0, body: null, error: null };
}

/**
 * For a code whose response was lost. Returns a result if any of the `challenges` was completed since the code was
 * first sent.
 */
export function resultFromCompletions(
  challenges: readonly Challenge[],
  before: readonly ChallengeCompletion[],
  now: readonly ChallengeCompletion[],
): CodeSubmissionResult | undefined {
  const isIn = (completions: readonly ChallengeCompletion[], id: number) =>
    completions.some(({ challenge }) => challenge === id);
  const scored = challenges.filter(({ id }) => isIn(now, id) && !isIn(before, id));
  const body = scored.map(({ points_awarded }) => ({ points_scored: points_awarded }));
  return body.length > 0 ? { status: 200, body, error: null } : undefined;
}

export function outcomeOf({ status, error }: CodeSubmissionResult): CodeOutcome {
  const outcome = OUTCOMES.get(status) ?? 'error';
  return outcome === 'incorrect' && error?.last_attempt ? 'attemptLimit' : outcome;
}

export function pointsScored({ body }: CodeSubmissionResult): number {
  return [body ?? []].flat().reduce((sum, { points_scored }) => sum + points_scored, 0);
}

/** Returns the navigation state that carries a result to the response page. */
export function resultToState(result: CodeSubmissionResult): { response: string } {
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

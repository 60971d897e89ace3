import { inject } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { ToastService } from '@core/notifications/toast.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import type { Action } from '@ngrx/store';
import { catchError, concatMap, filter, finalize, groupBy, map, mergeMap, of, tap, type OperatorFunction } from 'rxjs';
import { LivePollingSurveysApiService } from './live-polling-surveys-api.service';
import type { PollSubmission, ProxyVotes } from './poll.model';

// The bodies of effects that write. A double tap sends once, nothing is abandoned, and a failure is told.

interface Answered {
  submission: PollSubmission;
}

export function submitAnswers(
  outcomes: {
    submitPollSuccess: (props: Answered) => Action;
    submitPollFailure: (props: Answered & { error: unknown }) => Action;
  },
  successToast?: string,
): OperatorFunction<Answered, Action> {
  const api = inject(LivePollingSurveysApiService);
  const appName = injectAppName();
  const toasts = inject(ToastService);

  const send = ({ submission }: Answered) =>
    api.submitPoll(appName(), submission).pipe(
      map(() => {
        if (successToast) toasts.success(successToast);
        return outcomes.submitPollSuccess({ submission });
      }),
      catchError((error: unknown) => {
        toasts.errorUnlessAnnounced(error);
        return of(outcomes.submitPollFailure({ submission, error }));
      }),
    );

  // A second thought waits until the first answer is through, so that the last one counts. A double tap is none.
  const underWay = new Set<string>();
  return (answers$) =>
    answers$.pipe(
      map((answer) => ({ answer, text: JSON.stringify(answer) })),
      filter(({ text }) => !underWay.has(text)),
      tap(({ text }) => underWay.add(text)),
      groupBy(({ answer }) => answer.submission.pollId),
      mergeMap((toOnePoll$) =>
        toOnePoll$.pipe(concatMap(({ answer, text }) => send(answer).pipe(finalize(() => underWay.delete(text))))),
      ),
    );
}

export function submitProxyVotes(
  outcomes: Record<'submitProxyVotesSuccess' | 'submitProxyVotesFailure', (props: { pollId: number }) => Action>,
): OperatorFunction<ProxyVotes, Action> {
  const api = inject(LivePollingSurveysApiService);
  const appName = injectAppName();
  const toasts = inject(ToastService);

  return exhaustMapBy(
    ({ pollId }) => pollId,
    ({ pollId, responses }) =>
      api.submitProxyVotes(appName(), pollId, responses).pipe(
        map(() => {
          toasts.success('SURVEYS_PROXY_SAVE_MESSAGE');
          return outcomes.submitProxyVotesSuccess({ pollId });
        }),
        catchError((error: unknown) => {
          toasts.errorUnlessAnnounced(error);
          return of(outcomes.submitProxyVotesFailure({ pollId }));
        }),
      ),
  );
}

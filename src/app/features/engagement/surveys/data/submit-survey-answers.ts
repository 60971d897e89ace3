import { inject } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { ToastService } from '@core/notifications/toast.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import type { Action } from '@ngrx/store';
import { catchError, map, of, type OperatorFunction } from 'rxjs';
import { LivePollingSurveysApiService } from '../../polls/data/live-polling-surveys-api.service';
import type { PollSubmission } from '../../polls/data/poll.model';

interface Answered {
  submission: PollSubmission;
}

/** The body of an effect that sends a survey's answers: each once, none abandoned, and a failure told. */
export function submitSurveyAnswers(outcomes: {
  submitPollSuccess: (props: Answered) => Action;
  submitPollFailure: (props: Answered & { error: unknown }) => Action;
}): OperatorFunction<Answered, Action> {
  const api = inject(LivePollingSurveysApiService);
  const appName = injectAppName();
  const toasts = inject(ToastService);

  return exhaustMapBy(
    ({ submission }) => submission.pollId,
    ({ submission }) =>
      api.submitPoll(appName(), submission).pipe(
        map(() => outcomes.submitPollSuccess({ submission })),
        catchError((error: unknown) => {
          toasts.errorUnlessAnnounced(error);
          return of(outcomes.submitPollFailure({ submission, error }));
        }),
      ),
  );
}

import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { renderPath } from '@core/api/http/api-path';
import { hasStatus } from '@core/api/http/http-status';
import { wasErrorShown } from '@core/api/http/shown-errors';
import { injectAppName } from '@core/app/current-app-name';
import { LiveReader } from '@core/data/loading/live-reader.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NEVER, timer, type Subscription } from 'rxjs';
import { LivePollingSurveysApiService } from '../../polls/data/live-polling-surveys-api.service';
import { PollAnswerQueue } from '../../polls/data/poll-answer-queue.service';
import { POLL_API_PATHS } from '../../polls/data/poll-api-paths';
import { answerDraftId } from '../../polls/data/poll-drafts';
import type { PollSubmission } from '../../polls/data/poll.model';
import { startSurvey, stepSurvey, withStoredSurveyAnswer, type SurveyRun, type SurveyStep } from './survey-run';
import { SurveysApiService } from './surveys-api.service';

/** After this time without a response, the user may continue without a survey that is otherwise mandatory. */
const RESPONSE_TIMEOUT_MS = 20_000;

/** The state of one embedded survey. */
@Injectable()
export class SurveyStoreService {
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly api = inject(SurveysApiService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly reader = inject(LiveReader);
  private readonly toasts = inject(ToastService);

  readonly surveyRun = signal<SurveyRun | null>(null);
  readonly status = signal<LoadStatus>('loading');
  /**
   * Whether loading the survey or sending the last answer has failed, or takes too long. `'for good'` means that the
   * survey no longer exists.
   */
  readonly failed = signal<boolean | 'for good'>(false);

  initialise(pollGroupId: number): void {
    const timeout = this.failIfLate();
    this.reader
      .watchRecord({
        changes$: NEVER,
        isUnannounced: true,
        read: () => this.api.getSurvey(this.appName(), pollGroupId),
        failure: (error) => {
          // Checks the URL, because a 404 may also be from the request for the answers.
          const isGone =
            hasStatus(error, 404) && error.url?.includes(renderPath(POLL_API_PATHS.pollGroup(pollGroupId)));
          this.failed.set(isGone ? 'for good' : true);
          return null;
        },
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((data) => {
        timeout.unsubscribe();
        this.status.set(data ? 'loaded' : 'failed');
        if (!data) return;
        this.failed.set(false);
        this.surveyRun.update((run) => startSurvey(data, run));
      });
  }

  step(step: SurveyStep): void {
    this.change(stepSurvey, step);
  }

  /** Sends the answer even if the component is destroyed in the meantime. */
  submitPollItem(submission: PollSubmission): void {
    const timeout = this.failIfLate();
    this.answerQueue
      .send({
        record: answerDraftId(submission.pollId),
        operation: { submission },
        enqueue: 'if changed',
        canResend: true,
        send: () => this.answersApi.submitPoll(this.appName(), submission),
        reportFailure: (error) => {
          if (!wasErrorShown(error)) this.toasts.errorFromHttp(error);
        },
      })
      .subscribe({
        next: (isFinal) => {
          this.change(withStoredSurveyAnswer, { submission, isFinal });
          this.failed.set(false);
        },
        error: () => this.failed.set(true),
      })
      .add(timeout);
  }

  private failIfLate(): Subscription {
    return timer(RESPONSE_TIMEOUT_MS)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.failed.set(true));
  }

  private change<Value>(change: (run: SurveyRun, value: Value) => SurveyRun, value: Value): void {
    this.surveyRun.update((run) => run && change(run, value));
  }
}

import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import { wasAnnounced } from '@core/http/announced-errors';
import { onTryAgain } from '@core/loading/failed-reads.service';
import { ToastService } from '@core/notifications/toast.service';
import { LivePollingSurveysApiService } from '../../polls/data/live-polling-surveys-api.service';
import { PollAnswerQueue } from '../../polls/data/poll-answer-queue.service';
import type { PollSubmission } from '../../polls/data/poll.model';
import {
  startSurvey,
  stepSurvey,
  surveyAnswerEnded,
  surveyAnswerSent,
  surveyAnswerStored,
  type SurveyRun,
  type SurveyStep,
} from './survey-run';
import { SurveysApiService } from './surveys-api.service';

/** The state of one embedded survey. */
@Injectable()
export class SurveyStoreService {
  private readonly answers = inject(PollAnswerQueue);
  private readonly answersApi = inject(LivePollingSurveysApiService);
  private readonly api = inject(SurveysApiService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly toasts = inject(ToastService);

  private pollGroupId = NaN;

  readonly run = signal<SurveyRun | null>(null);
  readonly failed = signal(false);

  constructor() {
    onTryAgain(this.failed, () => this.initialise(this.pollGroupId));
  }

  initialise(pollGroupId: number): void {
    this.pollGroupId = pollGroupId;
    this.failed.set(false);
    this.api
      .getSurvey(this.appName(), pollGroupId)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (data) => this.run.set(startSurvey(data)),
        error: (error: unknown) => {
          this.failed.set(true);
          this.toasts.errorUnlessAnnounced(error);
        },
      });
  }

  step(step: SurveyStep): void {
    this.change(stepSurvey, step);
  }

  /** The answer goes through even if the survey is closed meanwhile. */
  submitPollItem(submission: PollSubmission): void {
    this.change(surveyAnswerSent, submission);
    this.answers
      .send({
        record: submission.pollId,
        content: submission,
        inTurn: 'if changed',
        send: () => this.answersApi.submitPoll(this.appName(), submission),
        tell: (error) => {
          if (!wasAnnounced(error)) this.toasts.errorFromHttp(error);
        },
      })
      .subscribe({
        next: () => this.change(surveyAnswerStored, submission),
        error: () => this.change(surveyAnswerEnded, submission),
      });
  }

  private change<Value>(change: (run: SurveyRun, value: Value) => SurveyRun, value: Value): void {
    this.run.update((run) => run && change(run, value));
  }
}

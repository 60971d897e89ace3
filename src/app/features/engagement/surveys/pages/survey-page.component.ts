import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { pollContextOf } from '../../polls/data/poll-context';
import type { PollContext, PollSubmission } from '../../polls/data/poll.model';
import { PollPageComponent } from '../../polls/ui/poll-page.component';
import { SurveysFacadeService } from '../data/surveys-facade.service';
import { SurveysPageActions } from '../data/surveys.actions';
import { SurveyStepsComponent } from '../ui/survey-steps/survey-steps.component';

@Component({
  selector: 'pv-survey-page',
  imports: [LoadStateComponent, PollPageComponent, SurveyStepsComponent],
  template: `
    <pv-poll-page [contentClass]="'pv-survey-page-' + pollGroupId()" [heading]="surveyRun()?.pollGroupDetail?.title">
      @if (surveyRun(); as run) {
        <pv-survey-steps
          alwaysShowPrevious
          [surveyRun]="run"
          (pollSubmit)="onPollSubmit($event)"
          (pollNext)="onPollNext()"
          (pollPrevious)="onPollPrevious()"
        />
      } @else {
        <pv-load-state status="loading" />
      }
    </pv-poll-page>
  `,
})
export class SurveyPageComponent {
  private readonly route = inject(ActivatedRoute);
  private readonly surveys = inject(SurveysFacadeService);

  protected readonly pollGroupId = onDetailPage('pollGroupId', {
    enter: (pollGroupId) => this.surveys.dispatch(SurveysPageActions.enterPage({ pollGroupId })),
    leave: () => this.surveys.dispatch(SurveysPageActions.leavePage()),
  });
  protected readonly surveyRun = toSignal(this.surveys.getSurveyRun(), { requireSync: true });

  protected context(): PollContext {
    return pollContextOf(this.route.snapshot.queryParams);
  }

  protected onPollSubmit(answer: PollSubmission): void {
    // Submits the answer for the session whose answers are visible. The URL may already contain another session, whose
    // answers are still loading.
    const submission = { ...answer, ...this.context(), objectId: this.surveyRun()?.sessionId };
    this.surveys.dispatch(SurveysPageActions.submitPoll({ submission }));
  }

  protected onPollNext(): void {
    this.surveys.dispatch(SurveysPageActions.nextPoll());
  }

  protected onPollPrevious(): void {
    const isAtStart = this.surveyRun()?.currentIndex === 0;
    this.surveys.dispatch(isAtStart ? SurveysPageActions.backOut() : SurveysPageActions.previousPoll());
  }
}

import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PollIntermissionComponent } from '../../polls/ui/poll-intermission/poll-intermission.component';
import { PollPageComponent } from '../../polls/ui/poll-page.component';
import { SurveysFacadeService } from '../data/surveys-facade.service';
import { SurveyCompletePageActions } from '../data/surveys.actions';

@Component({
  selector: 'pv-survey-complete-page',
  imports: [LoadStateComponent, PollIntermissionComponent, PollPageComponent, TranslatePipe],
  template: `
    <pv-poll-page [contentClass]="'pv-survey-complete-page-' + pollGroupId()" [heading]="survey()?.title">
      @if (survey(); as survey) {
        <pv-poll-intermission
          [message]="survey.completion_message || ('SURVEY_COMPLETE' | translate)"
          (navButtonClick)="onContinue()"
        />
      } @else {
        <pv-load-state status="loading" />
      }
    </pv-poll-page>
  `,
})
export class SurveyCompletePageComponent {
  private readonly surveys = inject(SurveysFacadeService);

  protected readonly pollGroupId = onDetailPage('pollGroupId', {
    enter: (pollGroupId) => this.surveys.dispatch(SurveyCompletePageActions.enterPage({ pollGroupId })),
    leave: () => this.surveys.dispatch(SurveyCompletePageActions.leavePage()),
  });
  protected readonly survey = toSignal(this.surveys.getCompletedSurvey(), { requireSync: true });

  protected onContinue(): void {
    this.surveys.dispatch(SurveyCompletePageActions.navigateContinue());
  }
}

import { Component, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { PollSubmission } from '@features/engagement/polls/data/poll.model';
import { PollIntermissionComponent } from '@features/engagement/polls/ui/poll-intermission/poll-intermission.component';
import { SurveyStepsComponent } from '@features/engagement/surveys/ui/survey-steps/survey-steps.component';
import { Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionFeedbackTabActions } from './session-feedback-tab.actions';
import { sessionFeedbackTabFeature } from './session-feedback-tab.reducer';

@Component({
  selector: 'pv-agenda-session-feedback-tab',
  imports: [LoadStateComponent, PollIntermissionComponent, SurveyStepsComponent, TranslatePipe],
  templateUrl: './session-feedback-tab.component.html',
  styleUrls: ['../poll-tab/poll-pane.scss', './session-feedback-tab.component.scss'],
})
export class AgendaSessionFeedbackTabComponent implements OnInit {
  private readonly store = inject(Store);

  readonly pollGroupId = input.required<number>();

  protected readonly session = this.store.selectSignal(sessionPageFeature.selectSession);
  protected readonly state = this.store.selectSignal(sessionFeedbackTabFeature.selectSessionFeedbackTabState);
  protected readonly loggedIn = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), { requireSync: true });

  ngOnInit(): void {
    this.store.dispatch(AgendaSessionFeedbackTabActions.initialiseComponent({ pollGroupId: this.pollGroupId() }));
  }

  protected submitPoll(answer: PollSubmission): void {
    const submission = { ...answer, contentType: 'session', objectId: this.session()?.id };
    this.store.dispatch(AgendaSessionFeedbackTabActions.submitPoll({ submission }));
  }

  protected nextPoll(): void {
    this.store.dispatch(AgendaSessionFeedbackTabActions.nextPoll());
  }

  protected previousPoll(): void {
    this.store.dispatch(AgendaSessionFeedbackTabActions.previousPoll());
  }
}

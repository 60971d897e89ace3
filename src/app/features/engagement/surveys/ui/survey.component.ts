import { Component, inject, input, output, type OnInit } from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PollIntermissionComponent } from '../../polls/ui/poll-intermission/poll-intermission.component';
import { SurveyStepEnum } from '../data/survey-run';
import { SurveyStoreService } from '../data/survey-store.service';
import { SurveyStepsComponent } from './survey-steps/survey-steps.component';

/** A whole survey inside another page or a dialog, without a store slice or a route. */
@Component({
  selector: 'pv-survey',
  imports: [LoadStateComponent, PollIntermissionComponent, SurveyStepsComponent],
  providers: [SurveyStoreService],
  template: `
    @if (surveyStore.surveyRun(); as run) {
      <pv-survey-steps
        hideSingleStepHeader
        [surveyRun]="run"
        (pollSubmit)="surveyStore.submitPollItem($event)"
        (pollNext)="surveyStore.step(steps.Next)"
        (pollPrevious)="surveyStore.step(steps.Prev)"
      >
        <pv-poll-intermission
          navButtonText="SURVEY_COMPLETE"
          [message]="run.pollGroupDetail.completion_message"
          [completed]="true"
          [showBackButton]="showCompleteButton()"
          (navButtonClick)="pollCompleted.emit()"
        />
      </pv-survey-steps>
    } @else {
      <pv-load-state [status]="surveyStore.status()" />
    }
  `,
  styles: `
    :host {
      --pv-no-data-padding: 0;

      display: block;
      padding: var(--pv-survey-padding, var(--pv-space-4));
    }
  `,
})
export class SurveyComponent implements OnInit {
  protected readonly surveyStore = inject(SurveyStoreService);
  protected readonly steps = SurveyStepEnum;

  /** Changes to this input have no effect after the component has been created. */
  readonly pollGroupId = input.required<number>();
  readonly showCompleteButton = input(true);
  /** Emits when the user presses the button of the completion card. */
  readonly pollCompleted = output();
  readonly failed = outputFromObservable(toObservable(this.surveyStore.failed));

  ngOnInit(): void {
    this.surveyStore.initialise(this.pollGroupId());
  }
}

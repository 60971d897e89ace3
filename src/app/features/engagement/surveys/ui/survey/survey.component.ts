import { Component, inject, input, output, type OnInit } from '@angular/core';
import { outputFromObservable, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/load-state/load-state.component';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { filter } from 'rxjs';
import { PollIntermissionComponent } from '../../../polls/ui/poll-intermission/poll-intermission.component';
import { SurveyStepEnum } from '../../data/survey-run';
import { SurveyStoreService } from '../../data/survey-store.service';
import { SurveyStepsComponent } from '../survey-steps/survey-steps.component';

/** A whole survey inside another page or a dialog. It needs no slice and no route. */
@Component({
  selector: 'pv-survey',
  imports: [
    IonButton,
    LoadStateComponent,
    NoDataComponent,
    PollIntermissionComponent,
    SurveyStepsComponent,
    TranslatePipe,
  ],
  providers: [SurveyStoreService],
  template: `
    @if (store.run(); as run) {
      <pv-survey-steps
        hideLoneHeader
        [run]="run"
        (pollSubmit)="store.submitPollItem($event)"
        (pollNext)="store.step(steps.Next)"
        (pollPrevious)="store.step(steps.Prev)"
      >
        <pv-poll-intermission
          navButtonText="SURVEY_COMPLETE"
          [message]="run.pollGroupDetail.completion_message"
          [completed]="true"
          [showBackButton]="showCompleteButton()"
          (navButtonClick)="pollCompleted.emit()"
        />
      </pv-survey-steps>
    } @else if (store.failed()) {
      <!-- A dialog that only the survey's end closes cannot be entered again, so the way out is here. -->
      <pv-no-data animation="warning" title="TOAST_WARN_MESSAGE_DEFAULT">
        <ion-button (click)="store.initialise(pollGroupId())">{{ 'SURVEY_TRY_AGAIN' | translate }}</ion-button>
      </pv-no-data>
    } @else {
      <pv-load-state status="loading" />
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
  protected readonly store = inject(SurveyStoreService);
  protected readonly steps = SurveyStepEnum;

  /** Read once, at the start. */
  readonly pollGroupId = input.required<number>();
  readonly showCompleteButton = input(true);
  /** The completion card's button was pressed. */
  readonly pollCompleted = output();
  readonly loadFailed = outputFromObservable(toObservable(this.store.failed).pipe(filter(Boolean)));

  ngOnInit(): void {
    this.store.initialise(this.pollGroupId());
  }
}

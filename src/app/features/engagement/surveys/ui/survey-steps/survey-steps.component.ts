import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';
import type { PollSubmission } from '../../../polls/data/poll.model';
import { PollIntermissionComponent } from '../../../polls/ui/poll-intermission/poll-intermission.component';
import { PollComponent } from '../../../polls/ui/poll/poll.component';
import { currentStep, type SurveyRun } from '../../data/survey-run';
import { SurveyHeaderComponent } from '../survey-header/survey-header.component';

/** A survey's current item under its progress. Content shows once it is complete. */
@Component({
  selector: 'pv-survey-steps',
  imports: [PollComponent, PollIntermissionComponent, SurveyHeaderComponent],
  templateUrl: './survey-steps.component.html',
  host: { class: 'pv-stack', tabindex: '-1' },
})
export class SurveyStepsComponent {
  readonly run = input.required<SurveyRun>();
  /** Offers Previous on the first poll too, for a host that has somewhere to go back to. */
  readonly canLeaveBackwards = input(false, { transform: booleanAttribute });
  /** Leaves out "1 of 1". */
  readonly hideLoneHeader = input(false, { transform: booleanAttribute });

  readonly pollSubmit = output<PollSubmission>();
  readonly pollNext = output();
  readonly pollPrevious = output();

  protected readonly step = computed(() => currentStep(this.run()));

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const position = computed(() => this.step().position);
    let isFirst = true;

    // The button that was pressed goes with its item, so the keyboard and the scroll position start again at the top.
    afterRenderEffect(() => {
      position();
      if (!isFirst && document.activeElement === document.body) {
        host.focus({ preventScroll: true });
        host.firstElementChild?.scrollIntoView({ block: 'nearest' });
      }
      isFirst = false;
    });
  }
}

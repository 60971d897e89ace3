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
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { isGiven, validAnswer } from '../../../polls/data/poll-answers';
import { POLL_DRAFTS } from '../../../polls/data/poll-drafts';
import type { PollItem, PollSubmission } from '../../../polls/data/poll.model';
import { PollIntermissionComponent } from '../../../polls/ui/poll-intermission/poll-intermission.component';
import { PollComponent } from '../../../polls/ui/poll/poll.component';
import { injectUnsentAnswerQuestion } from '../../../polls/ui/unsent-answer-question';
import { currentStep, type SurveyRun } from '../../data/survey-run';
import { SurveyHeaderComponent } from '../survey-header/survey-header.component';

/** A survey's current item under its progress. Content shows once it is complete. */
@Component({
  selector: 'pv-survey-steps',
  imports: [PollComponent, PollIntermissionComponent, SurveyHeaderComponent],
  // What is entered stays with its question while the user steps through the others.
  providers: [
    { provide: POLL_DRAFTS, useFactory: () => inject(POLL_DRAFTS, { skipSelf: true, optional: true }) ?? new Map() },
  ],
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

  private readonly askIfUnsent = injectUnsentAnswerQuestion();
  private readonly drafts = inject(POLL_DRAFTS);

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

  /** Nobody comes back from the end, so there an answer that is still to be sent is not passed over. */
  protected next(pollItem: PollItem): void {
    const { isLastPoll, submitting } = this.step();
    // Its answer leads on by itself.
    if (isLastPoll && submitting) return;
    this.askIfUnsent(!!isLastPoll && this.isUnsent(pollItem), () => this.pollNext.emit());
  }

  private isUnsent(item: PollItem): boolean {
    const entered = this.drafts?.get(item.poll.id);
    return isGiven(entered) && !isDeepEqual(validAnswer(item, entered), item.pollResponse?.response_obj.response);
  }
}

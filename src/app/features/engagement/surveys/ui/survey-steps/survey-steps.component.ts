import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { focusOrAnnounceContent } from '@core/interaction/focus-or-announce-content';
import { PollAnswerQueue } from '../../../polls/data/poll-answer-queue.service';
import { compatibleDraft, isUnsent } from '../../../polls/data/poll-answers';
import { answerDraftId, injectAnswerDrafts } from '../../../polls/data/poll-drafts';
import type { PollAnswer, PollItem, PollSubmission } from '../../../polls/data/poll.model';
import { PollIntermissionComponent } from '../../../polls/ui/poll-intermission/poll-intermission.component';
import { PollComponent } from '../../../polls/ui/poll/poll.component';
import { injectUnsentAnswerConfirmation } from '../../../polls/ui/unsent-answer-confirmation';
import { currentStep, pollsUnreachableAfterNext, type SurveyRun } from '../../data/survey-run';
import { SurveyHeaderComponent } from '../survey-header.component';

/**
 * A survey's progress, and its current question or message. Shows the component's `<ng-content>` once the survey is
 * complete.
 */
@Component({
  selector: 'pv-survey-steps',
  imports: [PollComponent, PollIntermissionComponent, SurveyHeaderComponent],
  templateUrl: './survey-steps.component.html',
  host: { class: 'pv-stack' },
})
export class SurveyStepsComponent {
  readonly surveyRun = input.required<SurveyRun>();
  /** Shows "Previous" on the first poll too. Set this only if the parent can return to an earlier page. */
  readonly alwaysShowPrevious = input(false, { transform: booleanAttribute });
  /** Hides the progress if it would always be "1 of 1". */
  readonly hideSingleStepHeader = input(false, { transform: booleanAttribute });

  readonly pollSubmit = output<PollSubmission>();
  readonly pollNext = output();
  readonly pollPrevious = output();

  protected readonly step = computed(() => currentStep(this.surveyRun()));

  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly confirmIfUnsent = injectUnsentAnswerConfirmation('SURVEY_ANSWERS_NOT_SENT');
  private readonly drafts = injectAnswerDrafts();

  constructor() {
    focusOrAnnounceContent(computed(() => this.step().position));
  }

  protected submit(submission: PollSubmission): void {
    const otherPolls = pollsUnreachableAfterNext(this.surveyRun()).filter(({ poll }) => poll.id !== submission.pollId);
    this.confirmIfUnsent(
      otherPolls.some((item) => this.isUnsent(item)),
      () => this.pollSubmit.emit(submission),
    );
  }

  protected next(): void {
    const unreachablePolls = pollsUnreachableAfterNext(this.surveyRun());
    const hasUnsent = unreachablePolls.some((item) => this.isUnsent(item));
    const { pollItem } = this.step();
    // If the answer is already being sent, does nothing, because the survey continues automatically once the answer is
    // stored.
    if (unreachablePolls.length && !hasUnsent && pollItem && this.pendingAnswer(pollItem) !== undefined) return;
    this.confirmIfUnsent(hasUnsent, () => this.pollNext.emit());
  }

  protected draftIdOf({ poll }: PollItem): string {
    return answerDraftId(poll.id, this.surveyRun().sessionId);
  }

  private isUnsent(item: PollItem): boolean {
    const entered = compatibleDraft(item, this.drafts.get(this.draftIdOf(item)));
    return entered !== undefined && isUnsent(item, entered, this.pendingAnswer(item));
  }

  private pendingAnswer(item: PollItem): PollAnswer | undefined {
    return this.answerQueue.inFlight(this.draftIdOf(item)).at(-1);
  }
}

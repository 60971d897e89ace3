import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { PollModel } from '@core/api/models/api-models';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { TranslatePipe } from '@ngx-translate/core';
import { PollAnswerQueue } from '../../data/poll-answer-queue.service';
import { chosenIds, compatibleDraft, isUnsent, validAnswer } from '../../data/poll-answers';
import { injectAnswerDrafts } from '../../data/poll-drafts';
import type { PollAnswer, PollItem, PollSubmission } from '../../data/poll.model';
import { MultipleChoicePollComponent } from '../multiple-choice-poll/multiple-choice-poll.component';
import { PollControlsComponent } from '../poll-controls/poll-controls.component';
import { RatingPollComponent } from '../rating-poll/rating-poll.component';
import { TextPollComponent } from '../text-poll/text-poll.component';

/** A poll's question and its field. The entered answer is stored as a draft until it is sent. */
@Component({
  selector: 'pv-poll',
  imports: [TranslatePipe, MultipleChoicePollComponent, PollControlsComponent, RatingPollComponent, TextPollComponent],
  templateUrl: './poll.component.html',
  styleUrl: './poll.component.scss',
})
export class PollComponent {
  readonly pollItem = input.required<PollItem>();
  readonly draftId = input.required<string>();
  readonly initialValue = input<PollAnswer>();
  readonly closed = input(false);
  readonly showNextButton = input(false);
  readonly showPreviousButton = input(false);
  readonly submitButtonText = input('SUBMIT');
  /**
   * Shows a notice below the button while the answer is unsent. In a closed poll, also shows that the answer is being
   * sent, because the button's label says only that the poll is closed.
   */
  readonly showSendStatus = input(false);

  readonly pollSubmit = output<PollSubmission>();
  readonly pollNext = output();
  readonly pollPrevious = output();

  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly drafts = injectAnswerDrafts();
  /** The latest answer that is being sent, or that waits until the previous answer has been sent. */
  private readonly pendingAnswer = computed(() => this.answerQueue.inFlight(this.draftId()).at(-1));
  private readonly draftAnswer = computed(() => compatibleDraft(this.pollItem(), this.drafts.get(this.draftId())));
  private readonly answer = computed(() => {
    const draft = this.draftAnswer();
    // In a closed poll, an unsent choice or rating would look like a vote. Text stays, so that the user can copy it.
    const isTooLate = this.closed() && this.pendingAnswer() === undefined && typeof draft !== 'string';
    return (isTooLate ? undefined : draft) ?? this.initialValue();
  });

  protected readonly isKnownType = computed(() =>
    Object.values(PollModel.PollTypeEnum).includes(this.pollItem().poll.poll_type),
  );
  protected readonly chosen = computed(() => chosenIds(this.pollItem(), this.answer()));
  protected readonly text = computed(() => String(this.answer() ?? ''));
  protected readonly rating = computed(() => (this.answer() === undefined ? undefined : Number(this.answer())));
  protected readonly submissionValue = computed(() => validAnswer(this.pollItem(), this.answer()));

  protected readonly isSending = computed(
    () => this.pendingAnswer() !== undefined && isDeepEqual(this.pendingAnswer(), this.submissionValue()),
  );
  protected readonly isUnsent = computed(() => isUnsent(this.pollItem(), this.answer(), this.pendingAnswer()));

  constructor() {
    // Deletes the draft if the server has the same answer, for example after a lost response. While an answer is
    // pending, the draft stays, because the pending answer may still replace the stored answer. A change to the draft
    // must not trigger this effect: if the staff have just deleted the stored answer to repeat the vote, this client
    // may not know that yet, and would delete the user's new draft.
    effect(() => {
      const stored = this.initialValue();
      const isPending = this.pendingAnswer() !== undefined;
      const answer = untracked(() => validAnswer(this.pollItem(), this.draftAnswer()));
      if (answer === undefined || isPending) return;
      if (isDeepEqual(answer, stored)) this.drafts.delete(this.draftId());
    });
  }

  /**
   * Stores a valid answer as it will be sent, with the choices in display order. In another order, the same choices
   * would look like a different answer.
   */
  protected saveDraft(answer: PollAnswer | undefined): void {
    this.drafts.set(this.draftId(), validAnswer(this.pollItem(), answer) ?? answer);
  }

  protected submit(): void {
    const submissionValue = this.submissionValue();
    // Ignores a double tap, after which the same answer is already pending.
    if (submissionValue === undefined || this.isSending()) return;
    // Updates the draft, because the organiser may have removed one of its choices.
    this.saveDraft(submissionValue);
    this.pollSubmit.emit({ submissionValue, pollId: this.pollItem().poll.id });
  }
}

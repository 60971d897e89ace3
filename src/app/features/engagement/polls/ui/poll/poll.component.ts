import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { PollModel } from '@core/api/models/api-models';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { TranslatePipe } from '@ngx-translate/core';
import { PollAnswerQueue } from '../../data/poll-answer-queue.service';
import { chosenIds, fittingAnswer, isUnsent, validAnswer } from '../../data/poll-answers';
import { injectAnswerDrafts } from '../../data/poll-drafts';
import type { PollAnswer, PollItem, PollSubmission } from '../../data/poll.model';
import { MultipleChoicePollComponent } from '../multiple-choice-poll/multiple-choice-poll.component';
import { PollControlsComponent } from '../poll-controls/poll-controls.component';
import { RatingPollComponent } from '../rating-poll/rating-poll.component';
import { TextPollComponent } from '../text-poll/text-poll.component';

/** One question. What the user enters stays a draft until it is sent. */
@Component({
  selector: 'pv-poll',
  imports: [TranslatePipe, MultipleChoicePollComponent, PollControlsComponent, RatingPollComponent, TextPollComponent],
  templateUrl: './poll.component.html',
  styleUrl: './poll.component.scss',
})
export class PollComponent {
  readonly pollItem = input.required<PollItem>();
  /** Names the answer among the drafts. */
  readonly record = input.required<string>();
  readonly initialValue = input<PollAnswer>();
  readonly closed = input(false);
  readonly showNextButton = input(false);
  readonly showPreviousButton = input(false);
  readonly submitButtonText = input('SUBMIT');
  /** Shows below the button whether the answer is still unsent or being sent, if the button does not. */
  readonly showSendStatus = input(false);

  readonly pollSubmit = output<PollSubmission>();
  readonly pollNext = output();
  readonly pollPrevious = output();

  private readonly answers = inject(PollAnswerQueue);
  private readonly drafts = injectAnswerDrafts();
  /** The newest answer that is on its way. Another can be sent meanwhile, and waits its turn. */
  private readonly sent = computed(() => this.answers.inFlight(this.record()).at(-1));
  private readonly unsent = computed(() => fittingAnswer(this.pollItem(), this.drafts.get(this.record())));
  private readonly answer = computed(() => {
    const unsent = this.unsent();
    // In a closed poll, an unsent choice would pass for a vote. A text stays, as its words may still be wanted.
    const isTooLate = this.closed() && this.sent() === undefined && typeof unsent !== 'string';
    return (isTooLate ? undefined : unsent) ?? this.initialValue();
  });

  protected readonly isKnownType = computed(() =>
    Object.values(PollModel.PollTypeEnum).includes(this.pollItem().poll.poll_type),
  );
  protected readonly chosen = computed(() => chosenIds(this.pollItem(), this.answer()));
  protected readonly text = computed(() => String(this.answer() ?? ''));
  protected readonly rating = computed(() => (this.answer() === undefined ? undefined : Number(this.answer())));
  protected readonly submissionValue = computed(() => validAnswer(this.pollItem(), this.answer()));

  protected readonly isSending = computed(
    () => this.sent() !== undefined && isDeepEqual(this.sent(), this.submissionValue()),
  );
  /** An answer that was only entered looks the same as one that was sent. */
  protected readonly isUnsent = computed(() => isUnsent(this.pollItem(), this.answer(), this.sent()));

  constructor() {
    // Deletes the draft if the server turns out to have the same answer, as when only its reply was lost. While an
    // answer is on its way, the draft stays, as that may still replace what the server has. So does what is entered now:
    // if the hall votes again, the phone may not know yet that the first answer is gone.
    effect(() => {
      const stored = this.initialValue();
      const isSending = this.sent() !== undefined;
      const answer = untracked(() => validAnswer(this.pollItem(), this.unsent()));
      if (answer === undefined || isSending) return;
      if (isDeepEqual(answer, stored)) this.drafts.delete(this.record());
    });
  }

  /** Keeps a valid answer in the form in which it is stored. Choices in another order would look like another answer later. */
  protected enter(answer: PollAnswer | undefined): void {
    this.drafts.set(this.record(), validAnswer(this.pollItem(), answer) ?? answer);
  }

  protected submit(): void {
    const submissionValue = this.submissionValue();
    // The same again is a double tap.
    if (submissionValue === undefined || this.isSending()) return;
    // The organiser may have removed a choice since.
    this.enter(submissionValue);
    this.pollSubmit.emit({ submissionValue, pollId: this.pollItem().poll.id });
  }
}

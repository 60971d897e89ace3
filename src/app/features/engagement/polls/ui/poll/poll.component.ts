import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { PollModel } from '@core/models/api-models';
import { chosenIds, validAnswer } from '../../data/poll-answers';
import { POLL_DRAFTS } from '../../data/poll-drafts';
import type { PollAnswer, PollItem, PollSubmission } from '../../data/poll.model';
import { MultipleChoicePollComponent } from '../multiple-choice-poll/multiple-choice-poll.component';
import { PollControlsComponent } from '../poll-controls/poll-controls.component';
import { RatingPollComponent } from '../rating-poll/rating-poll.component';
import { TextPollComponent } from '../text-poll/text-poll.component';

/** One question. What the user enters stays for as long as it is the same poll, however often that is reloaded. */
@Component({
  selector: 'pv-poll',
  imports: [MultipleChoicePollComponent, PollControlsComponent, RatingPollComponent, TextPollComponent],
  templateUrl: './poll.component.html',
  styleUrl: './poll.component.scss',
})
export class PollComponent {
  readonly pollItem = input.required<PollItem>();
  readonly initialValue = input<PollAnswer>();
  readonly submitting = input(false);
  readonly closed = input(false);
  readonly showNextButton = input(false);
  readonly showPreviousButton = input(false);
  readonly submitButtonText = input('SUBMIT');

  readonly pollSubmit = output<PollSubmission>();
  readonly pollNext = output();
  readonly pollPrevious = output();

  private readonly drafts = inject(POLL_DRAFTS);
  private readonly pollId = computed(() => this.pollItem().poll.id);
  private readonly entered = linkedSignal<number, PollAnswer | undefined>({
    source: this.pollId,
    computation: (pollId) => this.drafts?.get(pollId),
  });
  private readonly answer = computed(() => this.entered() ?? this.initialValue());

  protected readonly isKnownType = computed(() =>
    Object.values(PollModel.PollTypeEnum).includes(this.pollItem().poll.poll_type),
  );
  protected readonly chosen = computed(() => chosenIds(this.pollItem(), this.answer()));
  protected readonly text = computed(() => String(this.answer() ?? ''));
  protected readonly rating = computed(() => (this.answer() === undefined ? undefined : Number(this.answer())));
  protected readonly submissionValue = computed(() => validAnswer(this.pollItem(), this.answer()));

  protected enter(answer: PollAnswer | undefined): void {
    this.entered.set(answer);
    this.drafts?.set(this.pollId(), answer);
  }

  protected submit(): void {
    const submissionValue = this.submissionValue();
    if (submissionValue !== undefined) this.pollSubmit.emit({ submissionValue, pollId: this.pollId() });
  }
}

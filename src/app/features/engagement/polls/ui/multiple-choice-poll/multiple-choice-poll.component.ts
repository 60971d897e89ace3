import { Component, computed, input, model, signal } from '@angular/core';
import { toggled } from '@core/util/collections/toggled';
import { TranslatePipe } from '@ngx-translate/core';
import { choiceCountLabel, isSingleChoice } from '../../data/poll-answers';
import type { ChoicePoll, PollChoice } from '../../data/poll.model';

@Component({
  selector: 'pv-multiple-choice-poll',
  imports: [TranslatePipe],
  template: `
    <p class="pv-muted">
      {{ choiceCountLabel() | translate: { min: choicePoll().min_choices, max: choicePoll().max_choices } }}
    </p>
    @for (choice of choices(); track choice.id) {
      @let selected = chosen().includes(choice.id);
      @let oneTooMany = isFull() && !selected;
      <button
        type="button"
        [class.faded]="oneTooMany"
        [attr.aria-pressed]="selected"
        [disabled]="disabled() || oneTooMany"
        (click)="press(choice.id)"
      >
        <span class="choice__mark" aria-hidden="true" [class.round]="isSingle()">
          <span class="material-icons">check</span>
        </span>
        {{ choice.text }}
      </button>
    }
  `,
  styleUrl: './multiple-choice-poll.component.scss',
})
export class MultipleChoicePollComponent {
  readonly choicePoll = input.required<ChoicePoll>();
  readonly choices = input.required<PollChoice[]>();
  readonly disabled = input(false);
  readonly chosen = model.required<number[]>();

  private readonly wasPressed = signal(false);

  protected readonly choiceCountLabel = computed(() => choiceCountLabel(this.choicePoll()));
  protected readonly isSingle = computed(() => isSingleChoice(this.choicePoll()));
  /**
   * Whether the maximum number of choices is selected, which disables all other choices. Always `false` before the
   * user's first tap. Also `false` if only one choice is allowed, because the next tap replaces that choice.
   */
  protected readonly isFull = computed(() => {
    const max = this.choicePoll().max_choices;
    return this.wasPressed() && !this.isSingle() && !!max && this.chosen().length >= max;
  });

  protected press(id: number): void {
    this.wasPressed.set(true);
    this.chosen.update((chosen) => (this.isSingle() ? [id] : [...toggled(new Set(chosen), id)]));
  }
}

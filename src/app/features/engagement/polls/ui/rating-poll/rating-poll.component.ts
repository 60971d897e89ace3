import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RatingPoll } from '../../data/poll.model';

@Component({
  selector: 'pv-rating-poll',
  imports: [TranslatePipe],
  templateUrl: './rating-poll.component.html',
  styleUrl: './rating-poll.component.scss',
})
export class RatingPollComponent {
  readonly ratingPoll = input.required<RatingPoll>();
  readonly label = input.required<string>();
  readonly disabled = input(false);
  readonly rating = input.required<number | undefined>();
  /** Also emits if the user selects the same rating again. */
  readonly ratingChange = output<number>();

  protected readonly stars = computed(() =>
    Array.from({ length: this.ratingPoll().max_rating }, (_, index) => index + 1),
  );

  /** The value's position on the slider, from 0 to 1. */
  protected readonly share = computed(() => {
    const { min_rating: min, max_rating: max } = this.ratingPoll();
    return ((this.rating() ?? min) - min) / (max - min || 1);
  });
}

import { Component, input, output } from '@angular/core';
import type { LeaderboardEntry } from '../data/gamification.model';
import { LeaderboardWinnerItemComponent } from './leaderboard-winner-item/leaderboard-winner-item.component';

/** The podium. The order of the entries determines who stands where, because tied players have the same `position`. */
@Component({
  selector: 'pv-gamification-leaderboard-winners',
  imports: [LeaderboardWinnerItemComponent],
  template: `
    @for (place of places; track place) {
      @if (winners()[$index]; as winner) {
        <pv-gamification-leaderboard-winner-item
          class="pv-fade-in"
          [style.grid-area]="place"
          [item]="winner"
          [position]="place"
          (profileIconClicked)="profileIconClicked.emit(winner.person_inline.id)"
        />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template: 'second first third' / 1fr 2fr 1fr;
      align-items: end;
      padding: var(--pv-space-5) var(--pv-space-10) var(--pv-space-6);
      background: var(--pv-leaderboard-card-background);
      color: var(--pv-leaderboard-card-color);
    }
  `,
  host: { class: 'pv-card' },
})
export class LeaderboardWinnersComponent {
  readonly winners = input.required<LeaderboardEntry[]>();
  readonly profileIconClicked = output<number>();

  protected readonly places = ['first', 'second', 'third'] as const;
}

import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { hasMorePages, windowRows, type PageWindow, type ScrollPosition } from '@core/data/paging/page-window';
import { PageWindowComponent } from '@shared/scrolling/page-window.component';
import { splitPodium } from '../../data/challenge-rules';
import type { LeaderboardEntry } from '../../data/gamification.model';
import { LeaderboardItemComponent } from '../leaderboard-item/leaderboard-item.component';
import { LeaderboardWinnersComponent } from '../leaderboard-winners.component';

@Component({
  selector: 'pv-gamification-leaderboard',
  imports: [LeaderboardItemComponent, LeaderboardWinnersComponent, PageWindowComponent],
  templateUrl: './leaderboard.component.html',
  styles: 'ol { --pv-stack-gap: var(--pv-space-2); }',
})
export class LeaderboardComponent {
  readonly leaderboard = input.required<PageWindow<LeaderboardEntry>>();
  readonly person = input<{ id: number }>();
  readonly isLarge = input.required<boolean>();

  readonly goToProfile = output<number>();
  readonly scrolledTo = output<ScrollPosition>();

  protected readonly ranking = computed(() => {
    const entries = windowRows(this.leaderboard(), ({ person }) => person);
    const hasPodium = this.isLarge() && !hasMorePages(this.leaderboard(), 'top');
    return hasPodium ? splitPodium(entries) : { winners: [], list: entries };
  });

  /** Whether the rows fade in. True only when the list first appears, not for rows that are added or moved later. */
  protected readonly isFirstShowing = linkedSignal<unknown, boolean>({
    source: computed(() => this.leaderboard().pages),
    computation: (_, previous) => !previous,
  });
}

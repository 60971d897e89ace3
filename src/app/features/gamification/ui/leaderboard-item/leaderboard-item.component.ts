import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { LeaderboardEntry } from '../../data/gamification.model';

@Component({
  selector: 'pv-gamification-leaderboard-item',
  imports: [PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './leaderboard-item.component.html',
  styleUrl: './leaderboard-item.component.scss',
  host: { class: 'pv-card', '[class.first]': 'item().position === 1', '[class.own]': 'isCurrentUser()' },
})
export class LeaderboardItemComponent {
  readonly item = input.required<LeaderboardEntry>();
  readonly isCurrentUser = input(false);
  readonly profileIconClicked = output();
}

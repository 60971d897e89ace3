import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '@shared/icon/icon.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { LeaderboardEntry } from '../../data/gamification.model';

@Component({
  selector: 'pv-gamification-leaderboard-winner-item',
  imports: [IconComponent, PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './leaderboard-winner-item.component.html',
  styleUrl: './leaderboard-winner-item.component.scss',
  host: { '[class]': 'position()' },
})
export class LeaderboardWinnerItemComponent {
  readonly item = input.required<LeaderboardEntry>();
  readonly position = input.required<'first' | 'second' | 'third'>();
  readonly profileIconClicked = output();
}

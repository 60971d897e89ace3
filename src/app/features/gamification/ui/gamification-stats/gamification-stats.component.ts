import { Component, input } from '@angular/core';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import type { GamificationProgress } from '../../data/gamification.model';

@Component({
  selector: 'pv-gamification-stats',
  imports: [PersonIconComponent, TranslatePipe],
  templateUrl: './gamification-stats.component.html',
  styleUrl: './gamification-stats.component.scss',
})
export class GamificationStatsComponent {
  readonly person = input<PersonIdentity>();
  readonly progress = input<GamificationProgress>();
  readonly count = input<{ completed: number; total: number }>();
}

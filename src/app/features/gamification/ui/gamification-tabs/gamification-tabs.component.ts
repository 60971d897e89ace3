import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { GamificationPageRoutes, type GamificationTab } from '../../data/gamification-paths';
import type { ChallengeModuleSettings } from '../../data/gamification.model';

const TABS = [
  { route: GamificationPageRoutes.complete, icon: 'assignment_turned_in', label: 'GAMIFICATION_NAV_ITEM_COMPLETE' },
  { route: GamificationPageRoutes.incomplete, icon: 'assignment', label: 'GAMIFICATION_NAV_ITEM_INCOMPLETE' },
  {
    route: GamificationPageRoutes.leaderboard,
    icon: 'format_list_numbered',
    label: 'GAMIFICATION_NAV_ITEM_LEADERBOARD',
  },
  { route: GamificationPageRoutes.info, icon: 'info', label: 'GAMIFICATION_NAV_ITEM_INFO' },
];

@Component({
  selector: 'pv-gamification-tabs',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  templateUrl: './gamification-tabs.component.html',
  styleUrl: './gamification-tabs.component.scss',
})
export class GamificationTabsComponent {
  readonly challengeModule = input<ChallengeModuleSettings>();
  readonly activeRoute = input<string>();
  /** Set while a code is being submitted. */
  readonly submitting = input(false);

  readonly tabClick = output<{ tabRoute: GamificationTab }>();
  readonly enterCodeClick = output();

  protected readonly tabs = TABS;
}

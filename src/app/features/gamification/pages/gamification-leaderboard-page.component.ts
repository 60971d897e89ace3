import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { IonContent } from '@ionic/angular/ion-content';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { GamificationLeaderboardPageActions as PageActions } from '../data/gamification.actions';
import { LeaderboardComponent } from '../ui/leaderboard/leaderboard.component';

@Component({
  selector: 'pv-gamification-leaderboard-page',
  imports: [IonContent, LeaderboardComponent, LoadStateComponent],
  template: `
    <ion-content>
      <pv-load-state class="pv-column" [status]="view().status">
        @if (view().status === 'loaded') {
          <pv-gamification-leaderboard
            [leaderboard]="view().window"
            [person]="person()"
            [isLarge]="isLarge()"
            (scrolledTo)="scrollTo($event)"
            (goToProfile)="goToProfile($event)"
          />
        }
      </pv-load-state>
    </ion-content>
  `,
  styleUrl: './scrolling-page.scss',
})
export class GamificationLeaderboardPageComponent {
  private readonly gamification = inject(GamificationFacadeService);

  protected readonly view = this.gamification.leaderboardView;
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly isLarge = toSignal(inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.Medium}px)`), {
    requireSync: true,
  });

  constructor() {
    onModulePage({
      enter: (challengeModuleId) => this.gamification.dispatch(PageActions.enterPage({ challengeModuleId })),
      leave: () => this.gamification.dispatch(PageActions.leavePage()),
    });
  }

  protected scrollTo(position: ScrollPosition): void {
    this.gamification.dispatch(PageActions.scrollTo({ position }));
  }

  protected goToProfile(personId: number): void {
    this.gamification.dispatch(PageActions.goToProfile({ personId }));
  }
}

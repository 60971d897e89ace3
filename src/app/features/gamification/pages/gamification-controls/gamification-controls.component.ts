import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { pathSegments } from '@core/routing/path-segments';
import { filter, map, startWith } from 'rxjs';
import { GamificationFacadeService } from '../../data/gamification-facade.service';
import type { GamificationTab } from '../../data/gamification-paths';
import { GamificationPageActions } from '../../data/gamification.actions';
import { GamificationLoginComponent } from '../../ui/gamification-login.component';
import { GamificationStatsComponent } from '../../ui/gamification-stats/gamification-stats.component';
import { GamificationTabsComponent } from '../../ui/gamification-tabs/gamification-tabs.component';

/** The user's statistics, the tab bar, or both. */
@Component({
  selector: 'pv-gamification-controls',
  imports: [GamificationLoginComponent, GamificationStatsComponent, GamificationTabsComponent],
  templateUrl: './gamification-controls.component.html',
  styleUrl: './gamification-controls.component.scss',
  host: { '[class.at-bottom]': '!displayUserInfo()' },
})
export class GamificationControlsComponent {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly gamification = inject(GamificationFacadeService);
  private readonly router = inject(Router);

  readonly moduleId = input.required<number>();
  readonly displayUserInfo = input.required<boolean>();
  readonly displayTabs = input.required<boolean>();

  protected readonly view = this.gamification.moduleView(this.moduleId);
  protected readonly submitting = this.gamification.isSubmittingModuleCode;
  protected readonly isAuthenticated = toSignal(this.authentication.isAuthenticated());
  protected readonly person = toSignal(this.authentication.getAuthenticatedPerson());
  protected readonly activeRoute = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => urlAfterRedirects),
      startWith(this.router.url),
      map((url) => pathSegments(url).at(-1)),
    ),
  );

  protected goToTab(tabRoute: GamificationTab): void {
    this.gamification.dispatch(GamificationPageActions.goToTab({ tabRoute, moduleId: this.moduleId() }));
  }

  protected enterCode(): void {
    this.gamification.dispatch(GamificationPageActions.selectEnterCode({ challengeModuleId: this.moduleId() }));
  }

  protected logIn(): void {
    this.gamification.dispatch(GamificationPageActions.goToLogin());
  }
}

import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterOutlet } from '@angular/router';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { PageComponent } from '@shared/page/page.component';
import { map, of, switchMap, timer } from 'rxjs';
import { GamificationFacadeService } from '../data/gamification-facade.service';
import { GamificationPageActions } from '../data/gamification.actions';
import { GamificationControlsComponent } from './gamification-controls/gamification-controls.component';

const RESIZE_DEBOUNCE_MS = 200;

@Component({
  selector: 'pv-gamification-module',
  imports: [GamificationControlsComponent, PageComponent, RouterOutlet],
  template: `
    <pv-page>
      <pv-gamification-controls [moduleId]="moduleId()" [displayUserInfo]="true" [displayTabs]="!isNarrow()" />
      <router-outlet />
      @if (isNarrow()) {
        <pv-gamification-controls [moduleId]="moduleId()" [displayUserInfo]="false" [displayTabs]="true" />
      }
    </pv-page>
  `,
})
export class GamificationModuleComponent {
  private readonly gamification = inject(GamificationFacadeService);

  protected readonly moduleId = onModulePage({
    enter: (challengeModuleId) => this.gamification.dispatch(GamificationPageActions.enterPage({ challengeModuleId })),
    leave: () => this.gamification.dispatch(GamificationPageActions.leavePage()),
  });

  protected readonly isNarrow = toSignal(
    inject(BreakpointService)
      .matches(`(max-width: ${BREAKPOINTS.Medium}px)`)
      .pipe(switchMap((narrow, change) => (change ? timer(RESIZE_DEBOUNCE_MS).pipe(map(() => narrow)) : of(narrow)))),
    { requireSync: true },
  );
}

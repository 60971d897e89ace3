import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readResource } from '@core/data/loading/read-resource';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { map, timer } from 'rxjs';
import { BadgeApiService } from '../data/badge-api.service';
import { BadgeComponent } from '../ui/badge/badge.component';

/**
 * If the design takes longer than this to load, the page shows the badge without it, because somebody may be waiting to
 * scan the QR code.
 */
const DESIGN_TIMEOUT_MS = 3000;

@Component({
  selector: 'pv-user-badge-page',
  imports: [BadgeComponent, IonContent, LoadStateComponent],
  template: `
    @let design = this.design();
    @let wearer = person();
    @let event = app();
    <ion-content>
      <div class="stage">
        @if (design && wearer && event) {
          <pv-badge class="pv-fade-in" [badge]="design" [person]="wearer" [app]="event" />
        } @else {
          <pv-load-state class="pv-column" status="loading" />
        }
      </div>
    </ion-content>
  `,
  styles: `
    .stage {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      justify-items: center;
      min-block-size: 100%;

      @media (width > 768px) {
        align-items: center;
        padding: var(--pv-space-6);
      }
    }
  `,
  host: { 'data-late-heading': '' },
})
export class UserBadgePageComponent {
  private readonly api = inject(BadgeApiService);

  protected readonly app = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly designResource = readResource({
    params: injectAppName(),
    read: (appName) => this.api.getBadge(appName),
    suppressErrorToast: true,
  });
  private readonly isTimedOut = toSignal(timer(DESIGN_TIMEOUT_MS).pipe(map(() => true)));
  /** Empty if the design fails to load or takes too long. The badge then still shows the name and the QR code. */
  protected readonly design = computed(
    () =>
      this.designResource.value() ?? (this.designResource.status() === 'failed' || this.isTimedOut() ? {} : undefined),
  );
}

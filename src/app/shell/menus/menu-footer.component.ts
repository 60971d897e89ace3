import { Component, input, output } from '@angular/core';
import type { PortalConfig } from '@core/app/portal/portal.model';
import { TranslatePipe } from '@ngx-translate/core';
import { ExperimentalSwitchComponent } from './experimental-switch.component';

/** The entries below the modules, in the left sidebar and in the tab bar's menu. */
@Component({
  selector: 'pv-menu-footer',
  imports: [ExperimentalSwitchComponent, TranslatePipe],
  template: `
    <ng-content select="button" />
    @if (portalConfig(); as config) {
      <button type="button" class="pv-menu-row" (click)="portalReturn.emit()">
        <span class="material-icons" aria-hidden="true">apps</span>
        {{ 'SIDEBAR_LEFT_BACK_TO_PORTAL' | translate: { portal: config.portal_name } }}
      </button>
    }
    <button type="button" class="pv-menu-row" (click)="openTosDialog.emit()">
      <span class="material-icons" aria-hidden="true">policy</span>
      {{ 'SIDEBAR_LEFT_TERMS_AND_CONDITIONS' | translate }}
    </button>
    <pv-experimental-switch />
    <ng-content />
  `,
  styles: `
    :host {
      --pv-menu-row-height: var(--pv-space-10);

      padding: var(--pv-space-2) var(--pv-space-2) max(var(--pv-space-2), var(--ion-safe-area-bottom, 0px));
      border-block-start: var(--pv-menu-line);
      font-size: var(--pv-font-small);
    }
  `,
})
export class MenuFooterComponent {
  readonly portalConfig = input<PortalConfig>();
  readonly portalReturn = output();
  readonly openTosDialog = output();
}

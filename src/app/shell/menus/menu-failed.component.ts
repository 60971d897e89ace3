import { booleanAttribute, Component, inject, input } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { TranslatePipe } from '@ngx-translate/core';
import { MenuStateService } from './menu-state.service';

/** A retry button that replaces the menu's entries if they failed to load. */
@Component({
  selector: 'pv-menu-failed',
  imports: [TranslatePipe],
  template: `
    @if (menu.hasFailed()) {
      @if (!iconOnly()) {
        <p>{{ 'TOAST_WARN_MESSAGE_DEFAULT' | translate }}</p>
      }
      <button type="button" class="pv-menu-row" (click)="readRetry.tryAgain()">
        <span class="material-icons" aria-hidden="true">refresh</span>
        <span [class.pv-visually-hidden]="iconOnly()">{{ 'SHARED_TRY_AGAIN' | translate }}</span>
      </button>
    }
  `,
  styles: `
    p {
      padding: var(--pv-space-4) var(--pv-space-5) var(--pv-space-2);
    }
  `,
})
export class MenuFailedComponent {
  protected readonly readRetry = inject(ReadRetryService);
  protected readonly menu = inject(MenuStateService);

  readonly iconOnly = input(false, { transform: booleanAttribute });
}

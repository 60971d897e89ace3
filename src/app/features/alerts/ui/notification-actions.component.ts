import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

/** The buttons in the corner of an inbox card. */
@Component({
  selector: 'pv-notification-actions',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    @if (canMarkAsRead()) {
      @let hint = 'ALERTS_MARK_READ' | translate;
      <button
        type="button"
        class="pv-icon-button"
        [attr.aria-label]="hint"
        [pvTooltip]="hint"
        (click)="markAsRead.emit()"
      >
        <span class="material-icons" aria-hidden="true">mark_email_read</span>
      </button>
    }
    @let toggle = (archived() ? 'ALERTS_UNARCHIVE' : 'ALERTS_ARCHIVE') | translate;
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="toggle"
      [pvTooltip]="toggle"
      (click)="archived() ? unarchive.emit() : archive.emit()"
    >
      <span class="material-icons" aria-hidden="true">{{ archived() ? 'unarchive' : 'archive' }}</span>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      margin-block: -10px;
      margin-inline-end: -10px;
      color: var(--pv-muted-text-color);
    }

    .material-icons {
      font-size: 20px;
    }
  `,
})
export class NotificationActionsComponent {
  readonly canMarkAsRead = input.required<boolean>();
  readonly archived = input.required<boolean>();
  readonly markAsRead = output();
  readonly archive = output();
  readonly unarchive = output();
}

import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

@Component({
  selector: 'pv-session-schedule-button',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    @let label = (inPersonalAgenda() ? 'AGENDA_SESSION_REMOVE_SCHEDULE' : 'AGENDA_SESSION_ADD_SCHEDULE') | translate;
    <button
      type="button"
      class="session-schedule-button__button pv-schedule-all"
      [class.icon-only]="isLarge()"
      [attr.aria-label]="label"
      [pvTooltip]="isLarge() ? label : null"
      (click)="toggleScheduleClicked.emit()"
    >
      <span aria-hidden="true" [class]="inPersonalAgenda() ? 'material-icons' : 'material-icons-outlined'"
        >local_activity</span
      >
      @if (!isLarge()) {
        {{ label }}
      }
    </button>
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
    }

    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--pv-space-2);
      min-block-size: 40px;
      padding: 0 var(--pv-space-4);
      border-radius: var(--pv-radius-round);
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-strong);

      &:hover {
        background: var(--pv-accent-color-shade);
      }
    }

    .icon-only {
      inline-size: 48px;
      block-size: 48px;
      padding: 0;
    }
  `,
})
export class SessionScheduleButtonComponent {
  readonly isLarge = input(false);
  readonly inPersonalAgenda = input(false);
  readonly toggleScheduleClicked = output();
}

import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

/** A button that adds a session to the user's schedule, or removes it from the schedule. */
@Component({
  selector: 'pv-ticket-button',
  imports: [BusyDirective, TooltipDirective, TranslatePipe],
  template: `
    @let label = (attending() ? 'SCHEDULE_LIST_REMOVE_LABEL' : 'SCHEDULE_LIST_ADD_LABEL') | translate;
    <button
      type="button"
      class="pv-icon-button pv-schedule-all"
      [class.attending]="attending()"
      [attr.aria-label]="label"
      [attr.aria-describedby]="titleId()"
      [pvTooltip]="label"
      [pvTooltipDelay]="500"
      [pvBusy]="busy()"
      (click)="ticketClick.emit()"
    >
      <span [class]="attending() ? 'material-icons' : 'material-icons-outlined'" aria-hidden="true">
        local_activity
      </span>
    </button>
  `,
  styleUrl: './ticket-button.component.scss',
})
export class TicketButtonComponent {
  readonly attending = input.required<boolean>();
  readonly busy = input.required<boolean>();
  /**
   * The id of the element with the session's title. Screen readers read this title, so that the user can tell the
   * buttons of a list apart.
   */
  readonly titleId = input<string>();
  readonly ticketClick = output();
}

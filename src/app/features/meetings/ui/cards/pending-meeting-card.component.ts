import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MeetingRecord } from '../../data/meeting.model';
import { MeetingCardComponent } from '../meeting-card/meeting-card.component';
import { pendingMenu } from './meeting-menus';

@Component({
  selector: 'pv-pending-meeting-card',
  imports: [MeetingCardComponent, TranslatePipe],
  template: `
    <pv-meeting-card
      [meeting]="meeting()"
      [viewingAs]="viewingAs()"
      [menuOptions]="menu()"
      [stacked]="meeting().is_recurring"
    >
      <span>{{ 'MEETINGS_PENDING' | translate }}</span>
    </pv-meeting-card>
  `,
  styles: `
    @use 'colours';

    span {
      padding: var(--pv-space-2);
      border-radius: var(--pv-radius-small);
      background: rgba(var(--pv-accent-color-rgb), 0.1);
      color: colours.on-card(accent);
      font-size: var(--pv-font-caption);
      font-weight: var(--pv-weight-strong);
      letter-spacing: 0.06em;
      text-align: center;
    }
  `,
})
export class PendingMeetingCardComponent {
  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  readonly editMeeting = output();
  readonly cancelMeeting = output();

  protected readonly menu = computed(() =>
    pendingMenu(this.meeting(), this.viewingAs(), (command) => this[command].emit()),
  );
}

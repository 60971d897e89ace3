import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import type { MeetingRecord } from '../../data/meeting.model';
import { MeetingCardComponent } from '../meeting-card/meeting-card.component';
import { upcomingMenu } from './meeting-menus';

@Component({
  selector: 'pv-upcoming-meeting-card',
  imports: [BusyDirective, IonButton, MeetingCardComponent, TranslatePipe],
  template: `
    <pv-meeting-card
      confirmed
      [meeting]="meeting()"
      [viewingAs]="viewingAs()"
      [menuOptions]="menu()"
      [stacked]="meeting().is_recurring"
      (userIconClicked)="userIconClicked.emit($event)"
    >
      <ion-button fill="outline" (click)="viewMeeting.emit()">{{ 'MEETINGS_VIEW_MEETING' | translate }}</ion-button>
      @if (meeting().virtual) {
        <ion-button [pvBusy]="joining()" (click)="joinMeeting.emit()">{{
          'MEETINGS_JOIN_MEETING' | translate
        }}</ion-button>
      }
    </pv-meeting-card>
  `,
})
export class UpcomingMeetingCardComponent {
  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  readonly joining = input(false);
  readonly viewMeeting = output();
  readonly joinMeeting = output();
  readonly userIconClicked = output<number>();
  readonly editMeeting = output();
  readonly cancelMeeting = output();
  readonly editSeries = output();
  readonly cancelSeries = output();
  readonly declineOccurrence = output();
  readonly declineSeries = output();

  protected readonly menu = computed(() =>
    upcomingMenu(this.meeting(), this.viewingAs(), (command) => this[command].emit()),
  );
}

import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { MeetingRecord } from '../../data/meeting.model';
import { MeetingCardComponent } from '../meeting-card/meeting-card.component';

@Component({
  selector: 'pv-completed-meeting-card',
  imports: [IonButton, MeetingCardComponent, TranslatePipe],
  template: `
    <pv-meeting-card
      confirmed
      [meeting]="meeting()"
      [viewingAs]="viewingAs()"
      (userIconClicked)="userIconClicked.emit($event)"
    >
      <ion-button fill="outline" (click)="viewMeeting.emit()">{{ 'MEETINGS_VIEW_MEETING' | translate }}</ion-button>
    </pv-meeting-card>
  `,
})
export class CompletedMeetingCardComponent {
  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  readonly viewMeeting = output();
  readonly userIconClicked = output<number>();
}

import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import type { MeetingRecord } from '../../data/meeting.model';
import { isOrganiser } from '../../data/participants';
import { MeetingCardComponent } from '../meeting-card/meeting-card.component';

@Component({
  selector: 'pv-received-meeting-card',
  imports: [BusyDirective, IonButton, MeetingCardComponent, TranslatePipe],
  template: `
    <pv-meeting-card [meeting]="meeting()" [viewingAs]="viewingAs()" [stacked]="meeting().is_recurring">
      <ion-button fill="outline" [pvBusy]="pendingAnswer() === 'no'" (click)="declineMeeting.emit()">{{
        'MEETINGS_DECLINE' | translate
      }}</ion-button>
      @if (hasPermission()) {
        <ion-button [pvBusy]="pendingAnswer() === 'yes'" (click)="acceptMeeting.emit()">{{
          'MEETINGS_ACCEPT' | translate
        }}</ion-button>
      }
    </pv-meeting-card>
  `,
})
export class ReceivedMeetingCardComponent {
  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  /** The response that is being sent. */
  readonly pendingAnswer = input<'yes' | 'no'>();
  readonly acceptMeeting = output();
  readonly declineMeeting = output();

  /** Whether the organiser may still book meetings. If not, the request can only be declined. */
  protected readonly hasPermission = computed(() =>
    this.meeting().invited_users.some((user) => isOrganiser(this.meeting(), user.id) && user.meeting_booking_allowed),
  );
}

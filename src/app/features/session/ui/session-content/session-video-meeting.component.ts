import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';

@Component({
  selector: 'pv-session-video-meeting',
  imports: [BusyDirective, IonButton, TranslatePipe],
  template: `
    <div class="invitation" role="group" [attr.aria-label]="'AGENDA_ARIA_LABEL_PANEL_VIDEO' | translate">
      <div class="words">
        <h2>{{ 'AGENDA_SESSION_MEETING_CARD_TITLE' | translate }}</h2>
        <p>{{ 'AGENDA_SESSION_MEETING_CARD_HINT' | translate }}</p>
        <ion-button [pvBusy]="joining()" (click)="joinMeeting.emit()">
          <span slot="start" class="material-icons" aria-hidden="true">group</span>
          {{ 'AGENDA_SESSION_MEETING_CARD_JOIN_BUTTON' | translate }}
        </ion-button>
      </div>
      <img alt="" loading="lazy" src="assets/images/video-meeting-preview.png" />
    </div>
  `,
  styleUrl: './invitation.scss',
})
export class SessionVideoMeetingComponent {
  readonly joining = input(false);
  readonly joinMeeting = output();
}

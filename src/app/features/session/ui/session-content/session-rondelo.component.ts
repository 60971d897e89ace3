import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';

@Component({
  selector: 'pv-session-rondelo',
  imports: [BusyDirective, IonButton, TranslatePipe],
  template: `
    <div class="invitation">
      <div class="words">
        <h2>{{ 'AGENDA_SESSION_RONDELO_HEADER' | translate }}</h2>
        <p>{{ 'AGENDA_SESSION_RONDELO_TEXT' | translate }}</p>
        <ion-button
          [attr.aria-label]="'AGENDA_SESSION_RONDELO_BUTTON_AREA' | translate"
          [pvBusy]="joining()"
          (click)="joinRoom.emit()"
        >
          <span slot="start" class="material-icons" aria-hidden="true">launch</span>
          {{ 'AGENDA_SESSION_RONDELO_JOIN_BUTTON' | translate }}
        </ion-button>
      </div>
      <img alt="" loading="lazy" src="assets/images/virtual-networking-preview.png" />
    </div>
  `,
  styleUrl: './invitation.scss',
})
export class SessionRondeloComponent {
  readonly joining = input(false);
  readonly joinRoom = output();
}

import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-session-not-authenticated',
  imports: [IonButton, TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">lock</span>
    <p>{{ 'AGENDA_SESSION_NOT_AUTHED' | translate }}</p>
    <ion-button (click)="loginClicked.emit()">{{ 'AGENDA_SESSION_LOGIN_BUTTON' | translate }}</ion-button>
  `,
  styles: `
    @use './player-area';

    :host {
      --pv-focus-color: #fff;

      @include player-area.box;
      @include player-area.message;
    }
  `,
})
export class SessionNotAuthenticatedComponent {
  readonly loginClicked = output();
}

import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-gamification-login',
  imports: [IonButton, TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">person</span>
    <ion-button (click)="loginClick.emit()">{{ 'GAMIFICATION_LOG_IN_TO_PLAY' | translate }}</ion-button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--pv-space-3);
    }

    .material-icons {
      box-sizing: content-box;
      padding: var(--pv-space-3);
      border-radius: 50%;
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
    }
  `,
})
export class GamificationLoginComponent {
  readonly loginClick = output();
}

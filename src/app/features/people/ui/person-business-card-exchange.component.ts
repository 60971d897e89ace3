import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { BusyDirective } from '@shared/directives/busy.directive';
import type { PublicBusinessCard } from '../data/person.model';

@Component({
  selector: 'pv-person-business-card-exchange',
  imports: [BusinessCardComponent, BusinessCardSkeletonComponent, BusyDirective, IonButton, TranslatePipe],
  template: `
    @if (businessCard(); as card) {
      <pv-business-card [design]="card.design" [person]="card.profile" [socialInfo]="card.social" />
    } @else {
      <pv-business-card-skeleton />
    }
    <ion-button expand="block" [disabled]="!businessCard()" [pvBusy]="busy()" (click)="exchangeClicked.emit()">
      <span slot="start" class="material-icons" aria-hidden="true">swap_horiz</span>
      {{ 'PEOPLE_BUSINESS_CARD_EXCHANGE' | translate }}
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      max-inline-size: 350px;
      margin-inline: auto;
    }

    ion-button {
      margin: var(--pv-space-4) 0 0;
    }
  `,
})
export class PersonBusinessCardExchangeComponent {
  readonly businessCard = input<PublicBusinessCard>();
  readonly busy = input(false);
  readonly exchangeClicked = output();
}

import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusinessCardSkeletonComponent } from '@shared/business-card/business-card-skeleton.component';
import { BusinessCardComponent } from '@shared/business-card/business-card.component';
import { ModalComponent } from '@shared/modal/modal.component';
import { BusinessCardsFacadeService } from '../../data/business-cards-facade.service';
import { BusinessCardsActions } from '../../data/business-cards.actions';
import { injectExchangeDrafts } from '../../data/exchange-drafts';

@Component({
  selector: 'pv-business-card-exchange-modal',
  imports: [BusinessCardComponent, BusinessCardSkeletonComponent, IonButton, ModalComponent, TranslatePipe],
  templateUrl: './business-card-exchange-modal.component.html',
  styles: `
    @use 'business-card' as card;
    @include card.writing-modal;

    .card {
      margin-inline: auto;
    }
  `,
})
export class BusinessCardExchangeModalComponent {
  private readonly cardsFacade = inject(BusinessCardsFacadeService);

  readonly personId = input.required<number>();
  readonly overlay = inject<OverlayRef<{ message: string }>>(OverlayRef);

  protected readonly drafts = injectExchangeDrafts();
  protected readonly card = toSignal(this.cardsFacade.getMyCard());

  constructor() {
    this.cardsFacade.dispatch(BusinessCardsActions.getMyCardDesign());
    this.cardsFacade.dispatch(BusinessCardsActions.getSocialInfo());
  }
}

import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';

@Service()
export class BusinessCardsModalService {
  private readonly overlays = inject(OverlayService);

  openExchangeBusinessCardModal(personId: number) {
    return this.overlays.openModal({
      component: () =>
        import('../ui/business-card-exchange-modal/business-card-exchange-modal.component').then(
          (m) => m.BusinessCardExchangeModalComponent,
        ),
      inputs: { personId },
      label: 'BUSINESS_CARDS_EXCHANGE_MODAL_TITLE',
    });
  }
}

import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { ACTION_POPOVER_TEXTS, type ActionPopoverType } from './action-popover.model';

@Service()
export class ActionPopoverService {
  private readonly overlays = inject(OverlayService);

  /** Opens a popover with buttons that copy or open a phone number, an e-mail address or a website. */
  display(actionType: ActionPopoverType, actionContent: string, event: Event): void {
    this.overlays
      .openPopover({
        component: () => import('./action-popover.component').then((file) => file.ActionPopoverComponent),
        inputs: { actionType, actionContent },
        label: ACTION_POPOVER_TEXTS[actionType].header,
        cssClass: 'action-popover',
        event,
      })
      .subscribe();
  }
}

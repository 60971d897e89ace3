import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import type { PopoverMenuItem } from './popover-menu.model';

@Service()
export class PopoverMenuService {
  private readonly overlays = inject(OverlayService);

  /** Opens a menu of actions next to the event's target. */
  openMenu({ event, items }: { event: Event; items: PopoverMenuItem[] }): void {
    this.overlays
      .openPopover({
        component: () => import('./popover-menu.component').then((file) => file.PopoverMenuComponent),
        inputs: { items },
        label: 'SHARED_OPTIONS',
        event,
      })
      .subscribe();
  }
}

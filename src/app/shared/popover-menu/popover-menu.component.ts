import { Component, inject, input } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';
import type { PopoverMenuItem } from './popover-menu.model';

@Component({
  selector: 'pv-popover-menu',
  imports: [TranslatePipe],
  template: `
    @for (item of items(); track item) {
      @if (!item.hidden) {
        <button type="button" (click)="choose(item)">
          @if (item.icon) {
            <span class="material-icons" aria-hidden="true">{{ item.icon }}</span>
          }
          {{ item.label | translate }}
        </button>
      }
    }
  `,
  styleUrl: './popover-menu.component.scss',
})
export class PopoverMenuComponent {
  private readonly overlay = inject(OverlayRef);
  private hasChosen = false;

  readonly items = input.required<PopoverMenuItem[]>();

  protected choose(item: PopoverMenuItem): void {
    // Ignores a second tap, because the menu's items still react while the menu fades out.
    if (this.hasChosen) return;
    this.hasChosen = true;
    item.action();
    this.overlay.close();
  }
}

import { Component, inject } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';
import { MenuFooterComponent } from './menu-footer.component';
import { MenuStateService } from './menu-state.service';
import { ModuleMenuComponent } from './module-menu.component';

/** The whole menu, in a dialog that the last tab of the tab bar opens. */
@Component({
  selector: 'pv-tabbar-more',
  imports: [MenuFooterComponent, ModuleMenuComponent, TranslatePipe],
  template: `
    <div class="more__header">
      <h2>{{ 'TABBAR_MENU' | translate }}</h2>
      <button type="button" class="pv-icon-button" [attr.aria-label]="'CLOSE' | translate" (click)="overlay.close()">
        <span class="material-icons" aria-hidden="true">close</span>
      </button>
    </div>
    <pv-module-menu
      [modules]="menu.modules()"
      [selectedModule]="menu.selectedModuleId()"
      (moduleClick)="overlay.close()"
    />
    <pv-menu-footer
      [portalConfig]="menu.portalConfig()"
      (openTosDialog)="overlay.close('terms')"
      (portalReturn)="overlay.close('portal')"
    />
  `,
  styles: `
    .more__header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      box-sizing: content-box;
      min-block-size: var(--pv-toolbar-height);
      padding-block-start: var(--ion-safe-area-top, 0);
      padding-inline: var(--pv-space-5) var(--pv-space-2);
      border-block-end: var(--pv-menu-line);
    }
  `,
  host: { class: 'pv-menu' },
})
export class TabbarMoreComponent {
  protected readonly menu = inject(MenuStateService);
  readonly overlay = inject<OverlayRef<'portal' | 'terms'>>(OverlayRef);
}

import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ToolbarButtonType } from '../toolbar.service';

/** Each key is also the name of the button's icon. */
const BUTTONS: Record<ToolbarButtonType, { className: string; label: string }> = {
  menu: { className: 'toolbar-menu-button', label: 'TOOLBAR_LEFT_MENU' },
  apps: { className: 'toolbar-portal-button', label: 'TOOLBAR_LEFT_PORTAL' },
  home: { className: 'toolbar-home-button', label: 'TOOLBAR_LEFT_HOME' },
};

@Component({
  selector: 'pv-toolbar-left',
  imports: [TranslatePipe],
  templateUrl: './toolbar-left.component.html',
  styles: `
    @use 'breakpoints';

    :host {
      display: flex;
    }

    .pv-icon-button:last-child {
      margin-inline-end: calc(-1 * var(--pv-space-2));
    }

    .toolbar-gap {
      inline-size: calc(var(--pv-touch-target) - var(--pv-space-2));
    }

    .toolbar-gap,
    .toolbar-menu-button {
      @include breakpoints.from(xl) {
        display: none;
      }
    }
  `,
})
export class ToolbarLeftComponent {
  readonly type = input<ToolbarButtonType>();
  readonly showMenuButton = input(false);
  readonly menuOpen = input(false);
  readonly canGoBack = input(false);

  readonly menuButtonClick = output();
  readonly backClick = output();

  protected readonly button = computed(() => {
    const type = this.type();
    return type && (type !== 'menu' || this.showMenuButton()) ? BUTTONS[type] : undefined;
  });
}

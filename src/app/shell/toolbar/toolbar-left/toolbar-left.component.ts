import { Component, input, output } from '@angular/core';
import type { ToolbarButtonType } from '../toolbar.service';

@Component({
  selector: 'pv-toolbar-left',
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
}

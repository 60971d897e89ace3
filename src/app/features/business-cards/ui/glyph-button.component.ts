import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

/** An icon button whose label is also its tooltip. */
@Component({
  selector: 'pv-glyph-button',
  imports: [BusyDirective, TooltipDirective, TranslatePipe],
  template: `
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="label() | translate"
      [attr.aria-pressed]="active()"
      [pvBusy]="busy()"
      [pvTooltip]="label() | translate"
      [pvTooltipDelay]="tooltipDelay()"
      (click)="pressed.emit($event)"
    >
      <ng-content
        ><span class="material-icons" aria-hidden="true">{{ glyph() }}</span></ng-content
      >
    </button>
  `,
  styles: `
    @use 'colours';

    :host {
      display: flex;
      flex: 0 1 auto;
      inline-size: var(--pv-touch-target);
      min-inline-size: 32px;
    }

    button {
      inline-size: 100%;
    }

    [aria-pressed='true']::after {
      content: '';
      position: absolute;
      inset: auto 6px 0;
      block-size: 3px;
      border-radius: var(--pv-radius-round);
      background: colours.on-card(accent);
    }
  `,
})
export class GlyphButtonComponent {
  readonly glyph = input<string>();
  readonly label = input.required<string>();
  /** Whether a toggle button is switched on. Undefined for any other button. */
  readonly active = input<boolean>();
  readonly busy = input(false);
  readonly tooltipDelay = input(0);
  readonly pressed = output<MouseEvent>();
}

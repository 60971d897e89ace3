import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

interface ListPopoverOption {
  /** Plain text, not a translation key. */
  label: string;
  icon?: { name: string; color?: 'success' | 'warn' | 'info'; tooltip: string };
}

@Component({
  selector: 'pv-list-popover',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <ul tabindex="0">
      @for (option of options(); track $index) {
        <li>
          @if (option.icon; as icon) {
            <span
              class="material-icons"
              aria-hidden="true"
              [class]="'answer--' + icon.color"
              [pvTooltip]="icon.tooltip | translate"
              [pvTooltipDelay]="500"
              >{{ icon.name }}</span
            >
          }
          {{ option.label }}
          @if (option.icon; as icon) {
            <span class="pv-visually-hidden">{{ icon.tooltip | translate }}</span>
          }
        </li>
      }
    </ul>
  `,
  styleUrl: './list-popover.component.scss',
})
export class ListPopoverComponent {
  readonly options = input.required<ListPopoverOption[]>();
}

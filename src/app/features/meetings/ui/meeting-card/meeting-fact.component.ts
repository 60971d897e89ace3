import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';

/** A line in a meeting's card, preceded by an icon that shows what the line is about. */
@Component({
  selector: 'pv-meeting-fact',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <span
      class="glyph"
      role="img"
      [attr.aria-label]="label() | translate"
      [pvTooltip]="label() | translate"
      [pvTooltipDelay]="500"
    >
      <span class="material-icons" aria-hidden="true">{{ icon() }}</span>
    </span>
    <div><ng-content /></div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr);
      align-items: start;
      gap: var(--pv-space-3);
      font-size: var(--pv-font-small);
      line-height: 1.25rem;
      overflow-wrap: anywhere;
    }

    .glyph {
      display: flex;
      color: var(--pv-muted-text-color);
    }

    .material-icons {
      font-size: 20px;
    }
  `,
})
export class MeetingFactComponent {
  readonly icon = input.required<string>();
  /** A translation key. */
  readonly label = input.required<string>();
}

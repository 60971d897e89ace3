import { Component, computed, input } from '@angular/core';
import { TooltipDirective } from '@shared/directives/tooltip.directive';
import { hasVisibleContent, type DisplayedCustomFieldEntry } from '../../data/displayed-custom-fields';
import { CustomFieldContentComponent } from '../custom-field-content.component';

/** Shows a card for each of a person's custom fields and groups, in the organiser's colours. */
@Component({
  selector: 'pv-custom-fields',
  imports: [CustomFieldContentComponent, TooltipDirective],
  template: `
    @for (entry of entries(); track $index) {
      <section
        class="pv-card pv-card--padded"
        [style.background-color]="entry.bg_color || null"
        [style.color]="entry.text_color || null"
        [style.--pv-link-on-card]="entry.text_color || null"
      >
        <header [class.divided]="'childFields' in entry">
          <h2>{{ entry.key }}</h2>
          @if (entry.tooltip) {
            <button
              #hint="pvTooltip"
              type="button"
              class="pv-icon-button"
              pvTooltipPlacement="start"
              [pvTooltip]="entry.tooltip"
              [attr.aria-label]="entry.tooltip"
              (click)="hint.showSoon()"
            >
              <span class="material-icons" aria-hidden="true">info</span>
            </button>
          }
        </header>
        <pv-custom-field-content isPersonField [entry]="entry" />
      </section>
    }
  `,
  styleUrl: './custom-fields.component.scss',
})
export class CustomFieldsComponent {
  readonly customFields = input.required<readonly DisplayedCustomFieldEntry[]>();
  protected readonly entries = computed(() => this.customFields().filter(hasVisibleContent));
}

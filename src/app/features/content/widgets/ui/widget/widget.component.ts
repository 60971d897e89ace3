import { Component, computed, input, output } from '@angular/core';
import { cssUrl } from '@core/content/links/css-url';
import { TranslatePipe } from '@ngx-translate/core';
import type { WidgetColumn } from '../../data/widget.model';

@Component({
  selector: 'pv-widget',
  imports: [TranslatePipe],
  template: `
    <div [style.padding-block-start]="aspectRatio()"></div>
    <button type="button" [style.background-image]="picture()" (click)="widgetClick.emit(column())">
      @if (column().overlay_text; as caption) {
        <span class="caption pv-truncate">{{ caption }}</span>
      } @else {
        <span class="pv-visually-hidden">{{ 'WIDGET_TILE_ARIA_LABEL' | translate }}</span>
      }
    </button>
  `,
  styleUrl: './widget.component.scss',
  host: { '[style.inline-size.%]': 'column().flex' },
})
export class WidgetComponent {
  readonly column = input.required<WidgetColumn>();
  /** The tile's height as a percentage of its own width. */
  readonly aspectRatio = input.required<string>();
  readonly widgetClick = output<WidgetColumn>();

  protected readonly picture = computed(() => cssUrl(this.column().icon_image));
}

import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LottieComponent, type AnimationName } from '../lottie/lottie.component';

/**
 * A card that replaces a page's content, for example if there is no data. Content between this component's tags appears
 * below the title and the message.
 */
@Component({
  selector: 'pv-no-data',
  imports: [LottieComponent, TranslatePipe],
  template: `
    <div class="no-data pv-card pv-fade-in">
      <pv-lottie [name]="animation()" />
      <h2>{{ title() || 'EMPTY_DATA_DEFAULT_TITLE' | translate }}</h2>
      @if (message(); as message) {
        <p class="pv-muted">{{ message | translate }}</p>
      }
      <ng-content />
    </div>
  `,
  styleUrl: './no-data.component.scss',
  // Removes a static `title` attribute, whose translation key the browser would show as a tooltip.
  host: { '[attr.title]': 'null' },
})
export class NoDataComponent {
  readonly title = input<string>();
  readonly message = input<string>();
  readonly animation = input<AnimationName>('no-data');
}

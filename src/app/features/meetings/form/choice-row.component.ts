import { Component, computed, inject, input } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';

/**
 * The people or companies to choose from, in a horizontally scrolling row. The row keeps its height while it is empty.
 */
@Component({
  selector: 'pv-choice-row',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  template: `
    <ng-content />
    @if (isLoading()) {
      <pv-loading-spinner class="note" [inline]="true" />
    } @else if (empty()) {
      <p class="note pv-muted" role="status">
        {{ (status() === 'failed' ? 'TOAST_WARN_MESSAGE_DEFAULT' : 'MEETINGS_NO_MATCHES') | translate }}
      </p>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      min-block-size: 152px;
      overflow-x: auto;
      overscroll-behavior-inline: contain;
      scrollbar-width: thin;
    }

    .note {
      margin: auto;
      text-align: center;
    }
  `,
  host: { role: 'group' },
})
export class ChoiceRowComponent {
  private readonly readRetry = inject(ReadRetryService);

  readonly status = input.required<LoadStatus>();
  readonly empty = input.required<boolean>();

  protected readonly isLoading = computed(
    () => this.status() === 'loading' || (this.status() === 'failed' && this.readRetry.isTryingAgain()),
  );
}

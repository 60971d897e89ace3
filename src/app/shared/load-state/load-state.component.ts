import { Component, input } from '@angular/core';
import type { LoadStatus } from '@core/loading/load-status';
import { LoadingSpinnerComponent } from '../loading-spinner/loading-spinner.component';
import { NoDataComponent } from '../no-data/no-data.component';

/** Shows its content once there is some; until then the spinner, the failure card or the empty card. */
@Component({
  selector: 'pv-load-state',
  imports: [LoadingSpinnerComponent, NoDataComponent],
  template: `
    @if (status() === 'loading') {
      <pv-loading-spinner inline class="pv-delay-fade-in" />
    } @else if (status() === 'failed') {
      <pv-no-data animation="warning" title="TOAST_WARN_MESSAGE_DEFAULT" />
    } @else if (status() !== 'retrying') {
      @if (empty()) {
        <pv-no-data [title]="emptyTitle()" [message]="emptyMessage()" />
      } @else {
        <ng-content />
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1 0 auto;
      flex-direction: column;
    }

    pv-loading-spinner {
      flex: 1;
      min-block-size: 160px;
    }
  `,
})
export class LoadStateComponent {
  readonly status = input.required<LoadStatus>();
  readonly empty = input(false);
  readonly emptyTitle = input<string>();
  readonly emptyMessage = input<string>();
}

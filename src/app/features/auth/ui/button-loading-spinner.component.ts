import { Component, input } from '@angular/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';

/** Covers a button's label with a spinner, without changing the button's size. */
@Component({
  selector: 'pv-button-loading-spinner',
  imports: [LoadingSpinnerComponent],
  template: `
    <span [class.covered]="isLoading()"><ng-content /></span>
    @if (isLoading()) {
      <pv-loading-spinner hideRetry />
    }
  `,
  styles: `
    :host {
      --pv-spinner-color: currentColor;
      --pv-spinner-size: 20px;

      position: relative;
    }

    span {
      transition: opacity 0.25s;
    }

    .covered {
      opacity: 0;
    }
  `,
})
export class ButtonLoadingSpinnerComponent {
  readonly isLoading = input(false);
}

import { booleanAttribute, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Centred on the nearest positioned container; with `inline`, in the flow (under a list, in a button). */
@Component({
  selector: 'pv-loading-spinner',
  imports: [TranslatePipe],
  template: `
    <span class="spinner" role="progressbar" [attr.aria-label]="message() || 'SHARED_LOADING' | translate"></span>
    @if (message(); as message) {
      <p class="pv-muted">{{ message | translate }}</p>
    }
  `,
  styleUrl: './loading-spinner.component.scss',
  host: { '[class.inline]': 'inline()' },
})
export class LoadingSpinnerComponent {
  readonly message = input<string>();
  readonly inline = input(false, { transform: booleanAttribute });
}

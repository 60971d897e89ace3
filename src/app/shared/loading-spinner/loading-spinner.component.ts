import { booleanAttribute, Component, ElementRef, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * A spinner in the centre of the nearest positioned element. Set `inline` for a spinner in the normal flow, such as in
 * a button. If loading takes long, also shows a message and a button that retries the pending requests.
 */
@Component({
  selector: 'pv-loading-spinner',
  imports: [IonButton, TranslatePipe],
  template: `
    <span class="spinner" role="progressbar" [attr.aria-label]="message() || 'SHARED_LOADING' | translate"></span>
    @if (takesLong() && !hideRetry()) {
      <p class="pv-muted" role="status">{{ 'AUTHENTICATION_LOADING_HEADER' | translate }}</p>
      <ion-button fill="outline" (click)="tryAgain()">{{ 'SHARED_TRY_AGAIN' | translate }}</ion-button>
    } @else if (message(); as message) {
      <p class="pv-muted">{{ message | translate }}</p>
    }
  `,
  styleUrl: './loading-spinner.component.scss',
  host: { '[class.inline]': 'inline()' },
})
export class LoadingSpinnerComponent {
  private readonly readRetry = inject(ReadRetryService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly message = input<string>();
  readonly inline = input(false, { transform: booleanAttribute });
  /** Set in buttons, and where a retry wouldn't speed up loading. */
  readonly hideRetry = input(false, { transform: booleanAttribute });

  protected readonly takesLong = toSignal(this.readRetry.takesLong$);

  protected tryAgain(): void {
    // Moves the focus to the surrounding element, because the retry button is about to be removed.
    this.host.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true });
    this.readRetry.tryAgain();
  }
}

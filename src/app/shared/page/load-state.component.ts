import { Component, computed, effect, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '../loading-spinner/loading-spinner.component';
import { NoDataComponent } from '../no-data/no-data.component';

/**
 * Shows a spinner, the failure card, the empty card or its content, depending on `status` and `empty`. The failure
 * card's retry button needs no event handler, because it uses `ReadRetryService`.
 */
@Component({
  selector: 'pv-load-state',
  imports: [IonButton, LoadingSpinnerComponent, NoDataComponent, TranslatePipe],
  template: `
    @if (isLoading()) {
      <pv-loading-spinner inline class="pv-delay-fade-in" />
    } @else if (status() === 'failed') {
      <pv-no-data animation="warning" title="TOAST_WARN_MESSAGE_DEFAULT">
        <ion-button (click)="tryAgain()">{{ 'SHARED_TRY_AGAIN' | translate }}</ion-button>
      </pv-no-data>
    } @else if (empty()) {
      <pv-no-data [title]="emptyTitle()" [message]="emptyMessage()" />
    } @else {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1 0 auto;
      flex-direction: column;
      outline: 0;
    }

    ion-button {
      margin-block-start: var(--pv-space-4);
    }

    pv-loading-spinner {
      flex: 1;
      min-block-size: 160px;
    }
  `,
  host: { tabindex: '-1' },
})
export class LoadStateComponent {
  private readonly readRetry = inject(ReadRetryService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly status = input.required<LoadStatus>();
  readonly empty = input(false);
  readonly emptyTitle = input<string>();
  readonly emptyMessage = input<string>();

  private readonly hasFailed = computed(() => this.status() === 'failed');
  /**
   * Whether the user has pressed "Try again" since this failure. Before that, a pending retry of another request must
   * not replace the failure card with a spinner.
   */
  private readonly isRetried = linkedSignal({ source: this.hasFailed, computation: () => false });
  protected readonly isLoading = computed(
    () => this.status() === 'loading' || (this.isRetried() && this.readRetry.isTryingAgain()),
  );

  constructor() {
    this.readRetry.tryAgain$.pipe(takeUntilDestroyed()).subscribe(() => this.isRetried.set(true));
    effect(() => {
      if (!this.hasFailed() && this.host.contains(document.activeElement)) this.keepFocus();
    });
  }

  protected tryAgain(): void {
    this.keepFocus();
    this.readRetry.tryAgain();
  }

  /** Moves the focus from the retry button to this element, because the button is about to be removed. */
  private keepFocus(): void {
    this.host.focus({ preventScroll: true });
  }
}

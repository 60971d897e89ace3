import { Component, computed, inject, input, signal, viewChild, type ElementRef } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import { readResource } from '@core/data/loading/read-resource';
import { WriteQueue } from '@core/data/writing/write-queue';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { createAction, Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { ModalComponent } from '@shared/modal/modal.component';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { SplitAroundPipe } from '@shared/pipes/split-around.pipe';
import { forkJoin, noop, of } from 'rxjs';
import { TosApiService } from '../../data/legal/tos-api.service';

const agree = createAction('[Terms] Agree');

@Component({
  selector: 'pv-tos-dialog',
  imports: [
    BusyDirective,
    IonButton,
    LoadingSpinnerComponent,
    ModalComponent,
    NoDataComponent,
    SafeHtmlDirective,
    SplitAroundPipe,
    TranslatePipe,
  ],
  templateUrl: './tos-dialog.component.html',
  styleUrl: './tos-dialog.component.scss',
})
export class TosDialogComponent {
  readonly appUrl = input.required<string>();
  readonly overlay = inject<OverlayRef<boolean>>(OverlayRef);

  private readonly api = inject(TosApiService);
  private readonly isAuthenticated = inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly pendingActions = inject(PendingActions);
  private readonly writes = new WriteQueue();
  private readonly body = viewChild.required<ElementRef<HTMLElement>>('body');

  protected readonly showsPolicy = signal(false);
  protected readonly isAgreeing = computed(() => this.pendingActions.has(agree));
  protected readonly content = readResource({
    params: () => this.appUrl(),
    read: (appUrl) =>
      forkJoin({
        texts: this.api.get(appUrl),
        // Users who aren't logged in have nothing to accept.
        hasAgreed: this.isAuthenticated() ? this.api.hasAccepted(appUrl) : of(true),
      }),
  });

  protected togglePrivacyPolicyVisibility(): void {
    this.showsPolicy.update((shows) => !shows);
    // The pressed button has disappeared, so the focus moves to the start of the new text.
    const body = this.body().nativeElement;
    body.scrollTop = 0;
    body.focus();
  }

  protected acceptTos(): void {
    // The write queue shows the error. The dialog stays open for another attempt.
    this.writes
      .send({ record: 'terms', operation: agree(), send: () => this.api.agree(this.appUrl()) })
      .subscribe({ next: () => this.overlay.close(true), error: noop });
  }
}

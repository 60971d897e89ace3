import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import { readResource } from '@core/data/loading/read-resource';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { MfaApiService } from '@features/auth/data/mfa-api.service';
import { MfaQrDisplayComponent } from '@features/auth/ui/mfa-qr-display/mfa-qr-display.component';
import { MfaValidateComponent } from '@features/auth/ui/mfa-validate.component';
import { createCodeForm } from '@features/auth/ui/segmented-input/code-form';
import { IonButton } from '@ionic/angular/ion-button';
import { createAction } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { noop } from 'rxjs';
import { UserAccountFacadeService } from '../../data/account/user-account-facade.service';
import { UserMfaActions } from '../../data/account/user-account.actions';

type DeviceSetupStep = 'qr' | 'calibration';

const calibrate = createAction('[User Mfa] Calibrate');

/** Sets up an authenticator app: shows the QR code and the key, then verifies the first code that the app generates. */
@Component({
  selector: 'pv-user-mfa-device-setup',
  imports: [
    BusyDirective,
    IonButton,
    LoadStateComponent,
    MfaQrDisplayComponent,
    MfaValidateComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  templateUrl: './user-mfa-device-setup.component.html',
  styles: `
    @use 'dialog';

    @include dialog.layout;

    .body {
      padding-block-start: var(--pv-space-6);
    }
  `,
})
export class UserMfaDeviceSetupComponent {
  readonly overlay = inject(OverlayRef);

  private readonly account = inject(UserAccountFacadeService);
  private readonly api = inject(MfaApiService);
  private readonly appName = injectAppName();
  private readonly toast = inject(ToastService);
  private readonly pendingActions = inject(PendingActions);

  protected readonly step = signal<DeviceSetupStep>('qr');
  protected readonly qr = readResource({ read: () => this.api.getQr(this.appName()) });
  protected readonly form = new FormGroup({ code: createCodeForm() });
  protected readonly status = toSignal(this.form.statusChanges);
  protected readonly isCalibrating = computed(() => this.pendingActions.has(calibrate));

  protected calibrate(): void {
    if (this.form.invalid) return;
    const code = this.form.getRawValue().code.join('');
    this.api.writes
      .send({
        record: 'device',
        operation: calibrate(),
        send: () => this.api.calibrate(this.appName(), code),
        reportFailure: 'MFA_VALIDATE_FAILURE',
      })
      .subscribe({
        next: ({ otp_signature, ...calibratedDevice }) => {
          this.toast.success('MFA_VALIDATE_SUCCESS');
          this.account.dispatch(UserMfaActions.verifyDeviceSuccess({ calibratedDevice }));
          this.overlay.close();
        },
        // The write queue has shown the error. The dialog stays open for another attempt.
        error: noop,
      });
  }
}

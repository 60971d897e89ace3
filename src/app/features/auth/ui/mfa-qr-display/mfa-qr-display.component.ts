import { Component, inject, input } from '@angular/core';
import type { MfaQrCode } from '@core/authentication/mfa.model';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-mfa-qr-display',
  imports: [IonButton, TranslatePipe],
  templateUrl: './mfa-qr-display.component.html',
  styleUrl: './mfa-qr-display.component.scss',
})
export class MfaQrDisplayComponent {
  readonly qr = input.required<MfaQrCode>();
  readonly isRequired = input(false);

  private readonly toast = inject(ToastService);

  protected async copy(): Promise<void> {
    try {
      await navigator.clipboard.writeText(this.qr().code);
      this.toast.success('AUTHENTICATION_MFA_COPIED');
    } catch (error) {
      // Shows no error, because the key stays visible, and the user can select and copy it.
      console.warn('The key could not be copied to the clipboard.', error);
    }
  }
}

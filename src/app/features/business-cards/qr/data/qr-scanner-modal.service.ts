import { inject, Service } from '@angular/core';
import { isPermanentError } from '@core/api/http/http-status';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { unlessCancelled } from '@core/device/native/unless-cancelled';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { defer, filter, ignoreElements, takeUntil, type Observable } from 'rxjs';
import { nameParams } from '../../data/name-params';

type Texts = Record<'title' | 'message' | 'confirmText', string>;

@Service()
export class QrScannerModalService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly dialogs = inject(DialogService);
  private readonly overlays = inject(OverlayService);
  private readonly toastService = inject(ToastService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;

  /**
   * Emits the text of one QR code, exactly as scanned. Completes without a value if no code was scanned. Never fails.
   */
  openQrScannerModal(): Observable<string> {
    const result$ = this.bridge.isNative
      ? defer(() => this.scanNatively())
      : this.overlays.openModal({
          component: () =>
            import('../ui/qr-scanner-modal/qr-scanner-modal.component').then((m) => m.QrScannerModalComponent),
          label: 'QR_SCANNER_MODAL_TITLE',
        });
    return result$.pipe(filter(Boolean));
  }

  /** Shows `texts` in a dialog, with the name of the scanned person. */
  showSuccess(person: PersonIdentity, texts: Texts): Observable<never> {
    return this.dialogs.showMessage({ ...texts, translateParams: nameParams(person) }).pipe(ignoreElements());
  }

  /**
   * Shows `rejectionTexts` if the server has rejected the scanned code. After other errors, offers to resend the code,
   * because the scanned person may have left. Emits if the user accepts the offer.
   */
  showFailure(error: unknown, rejectionTexts: Texts): Observable<true> {
    if (isPermanentError(error)) return this.dialogs.showMessage(rejectionTexts).pipe(ignoreElements());
    return this.dialogs
      .showConfirm({
        title: rejectionTexts.title,
        message: 'TOAST_WARN_MESSAGE_DEFAULT',
        confirmText: 'SHARED_TRY_AGAIN',
        // Otherwise, a tap outside the dialog would close it, and the user would have to scan the code again.
        backdropDismiss: false,
      })
      .pipe(takeUntil(this.loginEnded$));
  }

  /**
   * Opens the plugin's own camera screen, which covers the app. The plugin also asks for permission to use the camera.
   */
  private async scanNatively(): Promise<string | undefined> {
    try {
      const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await this.bridge.barcodeScanner;
      const scan = CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.QR_CODE });
      return (await unlessCancelled(scan))?.ScanResult;
    } catch (error) {
      console.warn('The scanner has failed.', error);
      const isCameraBlocked = (error as { code?: string }).code === 'OS-PLUG-BARC-0007';
      this.toastService.error(isCameraBlocked ? 'QR_SCANNER_MODAL_CAMERA_SHUT_1' : undefined);
      return undefined;
    }
  }
}

import { inject, Service } from '@angular/core';
import { DialogService } from '@core/dialogs/dialog.service';
import { OverlayService } from '@core/dialogs/overlay.service';
import { isRefusal } from '@core/http/http-status';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { unlessCancelled } from '@core/native/unless-cancelled';
import { ToastService } from '@core/notifications/toast.service';
import { defer, EMPTY, filter, type Observable } from 'rxjs';

@Service()
export class QrScannerModalService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly dialogs = inject(DialogService);
  private readonly overlays = inject(OverlayService);
  private readonly toastService = inject(ToastService);

  /** Emits the text of one QR code, unchanged; completes without a value when none was read. Never fails. */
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

  /** Says that the code is to blame only if the server has refused it. */
  tellFailure(error: unknown, refusal: { title: string; message: string; confirmText: string }): Observable<unknown> {
    if (isRefusal(error)) return this.dialogs.showMessage(refusal);
    this.toastService.errorUnlessAnnounced(error);
    return EMPTY;
  }

  /** The plugin asks for the permission and covers the app with a camera screen of its own. */
  private async scanNatively(): Promise<string | undefined> {
    try {
      const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint } = await this.bridge.barcodeScanner;
      const scan = CapacitorBarcodeScanner.scanBarcode({ hint: CapacitorBarcodeScannerTypeHint.QR_CODE });
      return (await unlessCancelled(scan))?.ScanResult;
    } catch (error) {
      console.warn('The scanner has failed.', error);
      this.toastService.error();
      return undefined;
    }
  }
}

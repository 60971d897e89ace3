import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/dialogs/overlay.service';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { unlessCancelled } from '@core/native/unless-cancelled';
import { ToastService } from '@core/notifications/toast.service';
import { defer, filter, type Observable } from 'rxjs';

@Service()
export class QrScannerModalService {
  private readonly bridge = inject(NativeBridgeService);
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

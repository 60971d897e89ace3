import { afterNextRender, Component, DestroyRef, inject, signal, viewChild, type ElementRef } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { ModalComponent } from '@shared/modal/modal.component';
import QrScanner from 'qr-scanner';

/** Scans one QR code with the device's camera, preferably the rear one. */
@Component({
  selector: 'pv-qr-scanner-modal',
  imports: [LoadingSpinnerComponent, ModalComponent, TranslatePipe],
  templateUrl: './qr-scanner-modal.component.html',
  styleUrl: './qr-scanner-modal.component.scss',
})
export class QrScannerModalComponent {
  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private scanner?: QrScanner;

  readonly overlay = inject<OverlayRef<string>>(OverlayRef);

  protected readonly state = signal<'starting' | 'scanning' | 'no-camera' | 'camera-shut'>('starting');

  constructor() {
    afterNextRender(() => this.startScanner());
    inject(DestroyRef).onDestroy(() => this.cleanupScanner());
  }

  private startScanner(): void {
    this.scanner = new QrScanner(this.video().nativeElement, ({ data }) => this.finish(data), {
      returnDetailedScanResult: true,
    });
    this.scanner.start().then(
      () => this.state.set('scanning'),
      // The decoder reports the same error for a missing, a blocked and a busy camera. This checks whether the device
      // has a camera at all.
      async () => this.state.set((await QrScanner.hasCamera()) ? 'camera-shut' : 'no-camera'),
    );
  }

  private finish(text: string): void {
    if (!text || !this.scanner) return;
    this.cleanupScanner();
    this.overlay.close(text);
  }

  /** Stops the scanner. A camera that is still starting is switched off as soon as it is ready. */
  private cleanupScanner(): void {
    void this.scanner?.pause(true);
    this.scanner?.destroy();
    this.scanner = undefined;
  }
}

import { DOCUMENT, effect, inject, Service } from '@angular/core';
import { ErrorDialogsService } from '@core/http/error-dialogs.service';
import { NativeBridgeService } from '@core/native/native-bridge.service';

@Service()
export class SplashScreenService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly webSplash = inject(DOCUMENT).getElementById('pv-splashscreen');

  constructor() {
    // The native splash covers the start there.
    if (!this.bridge.isNative) return;
    this.hideWebSplash();
    // It would cover a dialog, too, and the start waits until that is closed.
    const { holdsRefusal } = inject(ErrorDialogsService);
    effect(() => {
      if (holdsRefusal()) this.hide();
    });
  }

  /** Until the document is replaced, whose start shows the same. */
  show(): void {
    if (!this.bridge.isNative) this.webSplash?.classList.remove('pv-hide');
  }

  hide(): void {
    if (this.bridge.isNative) void this.bridge.splashScreen.then(({ SplashScreen }) => SplashScreen.hide());
    else this.hideWebSplash();
  }

  private hideWebSplash(): void {
    this.webSplash?.classList.add('pv-hide');
  }
}

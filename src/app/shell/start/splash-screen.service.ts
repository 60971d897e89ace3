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
    // The splash would also cover an error's dialog, and the start waits until that is closed.
    const { holdsRefusal } = inject(ErrorDialogsService);
    effect(() => {
      if (holdsRefusal()) this.hide();
    });
  }

  /** Covers the page until the document is replaced. The next one starts with the same splash. */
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

import { inject, Service } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import type { BackButtonEvent } from '@ionic/core';

/** Lower than the priority of menus and dialogs, which close first. */
const LOWEST_PRIORITY = -1;

/** Handles Android's Back button. The native shell doesn't react to the button itself, because Ionic listens for it. */
@Service()
export class BackButtonService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly window = inject(WindowToken);

  initialise(): void {
    if (!this.bridge.isNative) return;
    document.addEventListener('ionBackButton', (event) => {
      const { detail } = event as BackButtonEvent;
      // Fullscreen content covers menus and dialogs, so it closes first.
      if (document.fullscreenElement) detail.register(Infinity, () => document.exitFullscreen());
      else detail.register(LOWEST_PRIORITY, () => this.goBack());
    });
  }

  private async goBack(): Promise<void> {
    if (this.window.navigation.canGoBack) this.window.history.back();
    else await (await this.bridge.app).App.minimizeApp();
  }
}

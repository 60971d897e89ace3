import { inject, Service } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { PermissionPromptsService } from '@core/device/native/permission-prompts.service';

/** Shows a count on the app's icon, if the device supports that. */
@Service()
export class AppBadgeService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly prompts = inject(PermissionPromptsService);
  private readonly window = inject(WindowToken);

  async setPwaBadge(count: number): Promise<void> {
    const navigator: Partial<Navigator> = this.window.navigator;
    await (count > 0 ? navigator.setAppBadge?.(count) : navigator.clearAppBadge?.());
  }

  async setNativeBadge(count: number): Promise<void> {
    if (!this.bridge.isNative) return;
    const { Badge } = await this.bridge.badge;
    if (!(await Badge.isSupported()).isSupported) return;
    // Waits until earlier permission prompts are answered. If this prompt came before the one for notifications, iOS
    // would allow only the badge.
    const isGranted = await this.prompts.ask(
      async () =>
        (await Badge.checkPermissions()).display === 'granted' ||
        (await Badge.requestPermissions()).display === 'granted',
    );
    if (isGranted) await (count > 0 ? Badge.set({ count }) : Badge.clear());
  }
}

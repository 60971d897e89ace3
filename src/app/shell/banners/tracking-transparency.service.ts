import { inject, Service } from '@angular/core';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { PermissionPromptsService } from '@core/device/native/permission-prompts.service';

/** Asks for consent to tracking in the native iOS app, where the tracking prompt of iOS replaces the cookie banner. */
@Service()
export class TrackingTransparencyService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly prompts = inject(PermissionPromptsService);

  /**
   * Whether the user allows tracking, or null outside the native iOS app. On first use, iOS shows its tracking prompt.
   */
  async getApprovalStatus(): Promise<boolean | null> {
    if (this.bridge.platform !== 'ios') return null;
    try {
      const { AppTrackingTransparency } = await this.bridge.trackingTransparency;
      let { status } = await AppTrackingTransparency.getStatus();
      if (status === 'notDetermined')
        ({ status } = await this.prompts.ask(() => AppTrackingTransparency.requestPermission()));
      return status === 'authorized';
    } catch (error) {
      console.warn('The tracking permission could not be read, so it counts as denied.', error);
      return false;
    }
  }
}

import { inject, Service } from '@angular/core';
import type { AppSettings } from '@core/app/app-settings.model';
import { ContainerService } from '@core/app/environment/container.service';
import { EnvironmentService } from '@core/app/environment/environment.service';
import { PortalService } from '@core/app/portal/portal.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { PermissionPromptsService } from '@core/device/native/permission-prompts.service';
import { catchError, defer, EMPTY, first, interval, of, switchMap, type Observable } from 'rxjs';

const POLL_MS = 5000;

/** Registers a native build with the push service. */
@Service()
export class PushNotificationsService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly container = inject(ContainerService);
  private readonly environment = inject(EnvironmentService);
  private readonly portals = inject(PortalService);
  private readonly prompts = inject(PermissionPromptsService);

  /** Emits the id to which the server can send push notifications, or null if this device gets none. */
  initialise({ url_name, os_app }: Pick<AppSettings, 'url_name' | 'os_app'>): Observable<string | null> {
    if (!this.bridge.isNative) return of(null);
    const portalUserId = this.portals.getPortalConfigForApp(url_name)?.oneSignalUserId;
    if (portalUserId) return of(portalUserId);
    const appId = this.container.isRunningInContainer(url_name) ? this.environment.PELVARO_ONE_SIGNAL_KEY : os_app;
    if (!appId) return of(null);

    return defer(() => this.register(appId)).pipe(
      switchMap((readUserId) =>
        interval(POLL_MS).pipe(
          // Ignores a failed read of the id, because the next read follows after `POLL_MS`.
          switchMap(() => defer(readUserId).pipe(catchError(() => EMPTY))),
          first(Boolean),
        ),
      ),
      catchError((error: unknown) => {
        console.warn('Push registration failed.', error);
        return of(null);
      }),
    );
  }

  private async register(appId: string) {
    const { default: OneSignal } = await this.bridge.push;
    await OneSignal.initialize(appId);
    this.prompts
      .ask(() => OneSignal.Notifications.requestPermission())
      .catch((error: unknown) => {
        console.warn('The push permission could not be requested.', error);
      });
    return () => OneSignal.User.pushSubscription.getIdAsync();
  }
}

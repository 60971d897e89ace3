import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { ContainerService } from '@core/app/environment/container.service';
import { DeviceService } from '@core/device/native/device.service';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { TokenBackupService } from '@features/auth/data/authentication/token-backup.service';

/**
 * If the URL names no event, opens the event that is stored on the device, or else the event of the native package. If
 * neither exists, opens the page that asks for an event code.
 */
export const rootRedirectGuard: CanActivateFn = async (route) => {
  if (route.firstChild) return true;
  const container = inject(ContainerService);
  const device = inject(DeviceService);
  const router = inject(Router);
  const backup = inject(TokenBackupService);

  const storedApp = container.getApp();
  if (storedApp) return router.createUrlTree(['/', storedApp]);

  const nativeApp = await device.getNativeAppUrl();
  const namesAnEvent = nativeApp !== '' && !(await container.isContainerApp(nativeApp));
  if (!namesAnEvent) return router.createUrlTree(['/', ROOT_ROUTE_PATHS.container]);
  await backup.restore();
  return router.createUrlTree(['/', nativeApp]);
};

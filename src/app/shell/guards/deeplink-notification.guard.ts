import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { NotificationsApiService } from '@core/alerts/notifications-api.service';
import { splitDeeplink } from '@core/alerts/parse-deeplink';
import { cancelOrRedirectToApp } from '@core/authentication/cancel-or-redirect-to-app';
import { appNameOf } from '@core/routing/app-name-of';
import { pathSegments } from '@core/routing/path-segments';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { catchError, map, of } from 'rxjs';

/** Asks the server where one of the user's notifications leads, and goes there. */
export const deeplinkNotificationGuard: CanActivateFn = (route) => {
  const router = inject(Router);
  const refusal = cancelOrRedirectToApp(route);
  const notificationId = route.paramMap.get(ROUTE_PARAMS.deeplinkNotificationId) ?? '';

  const link$ = inject(NotificationsApiService).getNotificationDeeplink(appNameOf(route), notificationId);
  return link$.pipe(
    map(({ deeplink }) => {
      if (!deeplink) throw new Error('The notification has no deep link.');
      const { path, queryParams } = splitDeeplink(deeplink);
      return router.createUrlTree(['/', ...pathSegments(path)], { queryParams });
    }),
    catchError((error: unknown) => {
      console.warn('A notification could not be opened.', error);
      return of(refusal);
    }),
  );
};

import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { NotificationsApiService } from '@core/alerts/notifications-api.service';
import { splitDeeplink } from '@core/alerts/parse-deeplink';
import { cancelOrRedirectToApp } from '@core/authentication/cancel-or-redirect-to-app';
import { appNameOf } from '@core/routing/app-name-of';
import { pathSegments } from '@core/routing/path-segments';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { catchError, map, of } from 'rxjs';

/** Fetches the deep link of one of the user's notifications, and redirects there. */
export const deeplinkNotificationGuard: CanActivateFn = (route) => {
  const router = inject(Router);
  const fallback = cancelOrRedirectToApp(route);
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
      return of(fallback);
    }),
  );
};

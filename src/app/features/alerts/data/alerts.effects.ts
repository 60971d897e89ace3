import { inject, Injectable } from '@angular/core';
import { AlertArrivalsService } from '@core/alerts/alert-arrivals.service';
import { AlertsApiService } from '@core/alerts/alerts-api.service';
import { AlertsActions, AlertsApiActions } from '@core/alerts/alerts.actions';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { catchError, filter, map, mergeMap, of, switchMap, take, takeUntil, type Observable } from 'rxjs';

/** Keeps the slice in step with the server. */
@Injectable()
export class AlertsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AlertsApiService);
  private readonly arrivals = inject(AlertArrivalsService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly appName = injectAppName();

  readonly listenForAlerts$ = createEffect(() =>
    this.arrivals.alerts$.pipe(map((alert) => AlertsActions.realtimeNewAlert({ alert }))),
  );

  readonly fetchOnTosCompleted$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.tosCompleted),
      mergeMap(() => [AlertsActions.fetchAlerts(), AlertsActions.fetchUnreadNotificationCount()]),
    ),
  );

  readonly fetchAlerts$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AlertsActions.fetchAlerts),
      switchMap(() =>
        this.fetchWithAccess((app) =>
          this.api
            .getAlerts(app)
            .pipe(
              map((all) => AlertsApiActions.fetchAlertsSuccess({ alerts: all.filter(({ archived }) => !archived) })),
            ),
        ),
      ),
    ),
  );

  readonly fetchInitialNotificationCount$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AlertsActions.fetchUnreadNotificationCount),
      switchMap(() =>
        this.fetchWithAccess((app) =>
          this.api
            .getPagedNotifications(app, { read: false })
            .pipe(map(({ count }) => AlertsActions.updateStoredNotificationCount({ count }))),
        ),
      ),
    ),
  );

  readonly markRead$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AlertsActions.markAsRead),
      mergeMap(({ alert }) =>
        this.api.sendRead(alert.id, this.appName()).pipe(
          map(() => AlertsApiActions.markAlertAsReadSuccess({ alert })),
          catchError((error: unknown) => of(AlertsApiActions.markAsReadFailure({ error }))),
        ),
      ),
    ),
  );

  private fetchWithAccess(fetch: (app: string) => Observable<Action>): Observable<Action> {
    return this.authentication.hasAppAccessAndAuthenticated().pipe(
      filter(Boolean),
      take(1),
      switchMap(() => fetch(this.appName())),
      catchError((error: unknown) => of(AlertsApiActions.fetchAlertsFailure({ error }))),
      takeUntil(this.authentication.loginEnded$),
    );
  }
}

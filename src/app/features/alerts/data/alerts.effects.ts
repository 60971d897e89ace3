import { inject, Injectable } from '@angular/core';
import { AlertsApiService } from '@core/alerts/alerts-api.service';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { readLive } from '@core/data/loading/read-live';
import type { SeenIn } from '@core/data/loading/seen-in';
import { IncomingAlertsService } from '@core/data/realtime/incoming-alerts.service';
import { write } from '@core/data/writing/write';
import { AlertsActions, AlertsApiActions } from '@core/overlays/notifications/alerts.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action, ActionCreator } from '@ngrx/store';
import { first, map, mergeMap, startWith, switchMap, take, type Observable } from 'rxjs';

/** Keeps the alerts and the unread count in sync with the server. */
@Injectable()
export class AlertsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AlertsApiService);
  private readonly appName = injectAppName();
  private readonly incomingAlerts = inject(IncomingAlertsService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly whenListening$ = inject(MissedMessagesService).whenListening$;

  readonly listenForAlerts$ = createEffect(() =>
    this.incomingAlerts.alerts$.pipe(map((alert) => AlertsActions.realtimeNewAlert({ alert }))),
  );

  readonly fetchOnTosCompleted$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AuthenticationActions.tosCompleted),
      switchMap(() => this.whenListening$),
      mergeMap(() => [AlertsActions.fetchAlerts(), AlertsActions.fetchUnreadNotificationCount()]),
    ),
  );

  readonly fetchAlerts$ = this.createReadEffect(AlertsActions.fetchAlerts, 'layout', (app) =>
    this.api.writes
      .readUpToDate(this.api.getAlerts(app))
      .pipe(map((all) => AlertsApiActions.fetchAlertsSuccess({ alerts: all.filter(({ archived }) => !archived) }))),
  );

  readonly fetchNotificationCount$ = this.createReadEffect(AlertsActions.fetchUnreadNotificationCount, 'badge', (app) =>
    this.actions$.pipe(
      ofType(AlertsActions.incrementNotificationsBadge, AlertsActions.decrementNotificationsBadge),
      startWith(undefined),
      // Restarts the request when a notification arrives or is read, because the response might not include this
      // change. First waits until the server has stored the user's pending changes.
      switchMap(() => {
        const unread$ = this.api.getPagedNotifications(app, { read: false });
        return this.api.writes.afterPendingWrites(this.api.writes.readUpToDate(unread$));
      }),
      take(1),
      map(({ count, results }) => AlertsActions.updateStoredNotificationCount({ count, newest: results })),
    ),
  );

  readonly markRead$ = createEffect(() =>
    write({
      on: [AlertsActions.markAsRead],
      queue: this.api.writes,
      // Prefixed with "alert", because the queue also holds changes to inbox rows, whose ids may equal an alert's id.
      key: ({ alert }) => `alert ${alert.id}`,
      send: ({ alert }, app) =>
        this.api.sendRead(alert.id, app).pipe(map(() => AlertsApiActions.markAlertAsReadSuccess({ alert }))),
      failure: AlertsApiActions.markAsReadFailure,
      suppressErrorToast: true,
    }),
  );

  private createReadEffect(trigger: ActionCreator, seenIn: SeenIn, read: (app: string) => Observable<Action>) {
    return createEffect(() =>
      readLive({
        on: [trigger],
        // A new alert causes no reload, because its realtime messages contain the alert and increment the count.
        changes: () => this.api.changesInOtherTab(this.appName()),
        seenIn: () => seenIn,
        read: (_, app) =>
          this.authentication.hasAppAccessAndAuthenticated().pipe(
            first(Boolean),
            switchMap(() => read(app)),
          ),
        failure: AlertsApiActions.fetchAlertsFailure,
        suppressErrorToast: true,
      }),
    );
  }
}

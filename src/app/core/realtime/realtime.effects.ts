import { inject, Injectable } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { catchError, EMPTY, filter, map, mergeMap, of, switchMap, tap } from 'rxjs';
import { AlertArrivalsService } from '../alerts/alert-arrivals.service';
import type { NotificationRecord } from '../alerts/alert.model';
import { AlertsActions } from '../alerts/alerts.actions';
import { AppCoreActions } from '../app-core/app-core.actions';
import { injectAppName } from '../app-core/current-app-name';
import { AuthenticationFacadeService } from '../authentication/authentication-facade.service';
import { AuthenticationActions } from '../authentication/authentication.actions';
import { AlertTypeEnum } from '../models/api-models';
import { DeviceService } from '../native/device.service';
import { NotificationsService } from '../notifications/notifications.service';
import { AblyMessagingService } from './ably-messaging.service';
import { CustomNotificationRulesService } from './custom-notification-rules.service';
import { RealtimeApiActions } from './realtime.actions';
import { BUSINESS_CARD_EVENTS, MEETING_EVENTS, type BusinessCardEvent, type MeetingEvent } from './realtime.model';

/** Decides when the connection is made and what it joins, and turns private events into cards. */
@Injectable()
export class RealtimeEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly arrivals = inject(AlertArrivalsService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly device = inject(DeviceService);
  private readonly notifications = inject(NotificationsService);
  private readonly rules = inject(CustomNotificationRulesService);
  private readonly appName = injectAppName();

  readonly initialiseAbly$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseApp, AppCoreActions.initialiseAppSuccess, AuthenticationActions.completed),
      switchMap(({ type }) => {
        if (type !== AppCoreActions.initialiseApp.type) return this.connect(this.appName());
        // What the last event publishes must not be taken for news of the one that is opening.
        this.ably.disconnect();
        return EMPTY;
      }),
    ),
  );

  readonly connectToPrivateChannel$ = createEffect(() =>
    this.actions$.pipe(
      ofType(RealtimeApiActions.initialiseAblySuccess),
      concatLatestFrom(() => this.authentication.getUserAuthInfo()),
      mergeMap(([, userAuthInfo]) => (userAuthInfo ? [userAuthInfo.auth.ably_channel] : [])),
      tap((channel) => this.ably.connectToPrivateChannel(channel)),
      map(() => RealtimeApiActions.connectedToPrivateChannel()),
    ),
  );

  readonly disconnectFromPrivateChannel$ = createEffect(() =>
    this.authentication.loginEnded$.pipe(
      tap(() => this.ably.disconnectFromPrivateChannel()),
      map(() => RealtimeApiActions.disconnectedFromPrivateChannel()),
    ),
  );

  readonly subscribeMeetingNotifications$ = createEffect(
    () =>
      this.ably
        .getPrivateEventStream<MeetingEvent>(...MEETING_EVENTS)
        .pipe(tap((event) => this.notifications.createMeetingApiNotification(event))),
    { dispatch: false },
  );

  readonly subscribeBusinessCardNotifications$ = createEffect(
    () =>
      this.ably
        .getPrivateEventStream<BusinessCardEvent>(...BUSINESS_CARD_EVENTS)
        .pipe(tap((event) => this.notifications.createBusinessCardApiNotification(event))),
    { dispatch: false },
  );

  readonly subscribeGeneralNotifications$ = createEffect(() =>
    this.ably.getPrivateEventStream<NotificationRecord>('notification_created').pipe(
      filter(({ event_type }) => this.rules.shouldDisplayNotification(event_type)),
      tap((notification) => this.notifications.createApiDrivenNotification(notification)),
      map(() => AlertsActions.incrementNotificationsBadge()),
    ),
  );

  readonly subscribeToAlertNotifications$ = createEffect(() =>
    this.arrivals.alerts$.pipe(
      filter(({ alert_type }) => alert_type !== AlertTypeEnum.Popup),
      tap((alert) => this.notifications.createAlertApiNotification(alert)),
      map(() => AlertsActions.incrementNotificationsBadge()),
    ),
  );

  private connect(appName: string) {
    return this.ably.initialise(appName, this.device.getDeviceId()).pipe(
      tap(() => this.ably.connectToPublicChannel(appName)),
      map(() => RealtimeApiActions.initialiseAblySuccess()),
      catchError((error: unknown) => of(RealtimeApiActions.initialiseAblyFailure({ error }))),
    );
  }
}

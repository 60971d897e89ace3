import { inject, Injectable } from '@angular/core';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { AlertTypeEnum } from '@core/api/models/api-models';
import {
  BUSINESS_CARD_EVENTS,
  MEETING_EVENTS,
  type BusinessCardEvent,
  type MeetingEvent,
} from '@core/api/models/realtime.model';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { DeviceService } from '@core/device/native/device.service';
import { AlertsActions } from '@core/overlays/notifications/alerts.actions';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, tap } from 'rxjs';
import { readLatest } from '../loading/read-latest';
import { AblyMessagingService } from './ably-messaging.service';
import { CustomNotificationRulesService } from './custom-notification-rules.service';
import { IncomingAlertsService } from './incoming-alerts.service';
import { RealtimeApiActions } from './realtime.actions';

/** Opens the realtime connection, joins its channels, and shows the user's private messages as notification cards. */
@Injectable()
export class RealtimeEffects {
  private readonly actions$ = inject(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly incomingAlerts = inject(IncomingAlertsService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly device = inject(DeviceService);
  private readonly notifications = inject(NotificationsService);
  private readonly notificationRules = inject(CustomNotificationRulesService);
  private readonly userAuthInfo = inject(Store).selectSignal(AuthenticationSelectors.selectUserAuthInfo);

  readonly initialiseAbly$ = createEffect(() =>
    readLatest({
      on: [AppCoreActions.initialiseAppSuccess, AuthenticationActions.completed],
      read: (_, appName) =>
        this.ably.initialise(appName, this.device.getDeviceId()).pipe(
          tap(() => this.ably.connectToPublicChannel(appName)),
          map(() => RealtimeApiActions.initialiseAblySuccess()),
        ),
      failure: RealtimeApiActions.initialiseAblyFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
    }),
  );

  /**
   * Disconnects before another event opens. Otherwise, messages of the previous event would change the new event's
   * data.
   */
  readonly disconnect$ = createSideEffect([AppCoreActions.initialiseApp], () => this.ably.disconnect());

  readonly connectToPrivateChannel$ = createEffect(() =>
    this.actions$.pipe(
      ofType(RealtimeApiActions.initialiseAblySuccess),
      map(() => this.userAuthInfo()?.auth.ably_channel),
      filter(Boolean),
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
      filter(({ event_type, message }) => this.notificationRules.shouldDisplayNotification(event_type, message)),
      tap((notification) => this.notifications.createApiDrivenNotification(notification)),
      map(({ alert, id }) => AlertsActions.incrementNotificationsBadge({ alertId: alert?.id, id })),
    ),
  );

  readonly subscribeToAlertNotifications$ = createEffect(() =>
    this.incomingAlerts.alerts$.pipe(
      filter(({ alert_type }) => alert_type !== AlertTypeEnum.Popup),
      tap((alert) => this.notifications.createAlertApiNotification(alert)),
      map(({ id }) => AlertsActions.incrementNotificationsBadge({ alertId: id })),
    ),
  );
}

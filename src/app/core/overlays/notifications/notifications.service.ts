import { inject, Service } from '@angular/core';
import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { AlertTypeEnum } from '@core/api/models/api-models';
import type { BusinessCardEvent, MeetingEvent } from '@core/api/models/realtime.model';
import { fullName } from '@core/people/full-name';
import { randomUuid } from '@core/util/text/random-uuid';
import { Store } from '@ngrx/store';
import { AlertsActions } from './alerts.actions';
import {
  BUSINESS_CARD_NOTIFICATION_OPTIONS,
  DIGEST_NOTIFICATION_OPTIONS,
  MEETING_NOTIFICATION_OPTIONS,
} from './notification-presets';
import { convertHtmlNotificationToObject } from './notification-text';
import {
  NOTIFICATION_DURATION,
  type InAppNotification,
  type NotificationButtonContent,
  type NotificationOptions,
} from './notification.model';
import { NotificationsActions } from './notifications.actions';

@Service()
export class NotificationsService {
  private readonly store = inject(Store);
  // The callbacks of cards and their buttons. They aren't in the store, which holds only plain data.
  private readonly handlers = new WeakMap<InAppNotification | NotificationButtonContent, () => void>();

  createNotification({ onTap, ...options }: NotificationOptions): InAppNotification {
    const notification: InAppNotification = {
      ...options,
      id: options.id ?? randomUuid(),
      icon: options.icon ?? 'notifications',
      translateParams: { ...options.translateParams },
      duration: options.duration ?? NOTIFICATION_DURATION.default,
      buttons: options.buttons?.map(({ handler, ...content }) => {
        this.handlers.set(content, handler);
        return content;
      }),
    };
    if (onTap) this.handlers.set(notification, onTap);
    this.store.dispatch(NotificationsActions.showNotification({ notification }));
    return notification;
  }

  press(pressed: InAppNotification | NotificationButtonContent): void {
    this.handlers.get(pressed)?.();
  }

  dismiss({ id }: Pick<InAppNotification, 'id'>): void {
    this.store.dispatch(NotificationsActions.dismissNotification({ id }));
  }

  createMeetingApiNotification({ event_type, sender, receiver }: MeetingEvent) {
    return this.createNotification({
      ...MEETING_NOTIFICATION_OPTIONS[event_type],
      translateParams: { senderName: fullName(sender), receiverName: fullName(receiver) },
    });
  }

  createBusinessCardApiNotification({ event_type, request }: BusinessCardEvent) {
    return this.createNotification({
      ...BUSINESS_CARD_NOTIFICATION_OPTIONS[event_type],
      translateParams: { name: fullName(request?.card?.profile) },
    });
  }

  createAlertApiNotification(alert: AlertRecord) {
    const options = {
      id: String(alert.id),
      title: alert.title,
      message: alert.description_short,
      hasLiteralText: true,
    };
    if (alert.alert_type !== AlertTypeEnum.Persistent) return this.createNotification(options);
    const handler = () => {
      this.store.dispatch(AlertsActions.markAsRead({ alert }));
      if (alert.deeplink_url) this.store.dispatch(NotificationsActions.alertLinkPressed({ url: alert.deeplink_url }));
    };
    return this.createNotification({
      ...options,
      duration: NOTIFICATION_DURATION.persist,
      buttons: [{ text: alert.cta_button_text, icon: 'launch', handler }],
    });
  }

  createAlertsDigestNotification(count: number) {
    return this.createNotification({ ...DIGEST_NOTIFICATION_OPTIONS, translateParams: { count } });
  }

  createApiDrivenNotification({ id, message, custom_deeplink }: NotificationRecord) {
    return this.createNotification({
      id: String(id),
      ...convertHtmlNotificationToObject(message),
      hasLiteralText: true,
      icon: 'info',
      action: NotificationsActions.apiDrivenNotificationActioned({
        id: String(id),
        customDeeplink: custom_deeplink,
        canMarkAsRead: !custom_deeplink,
      }),
    });
  }
}

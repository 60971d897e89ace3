import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';

export enum AlertsTabEnum {
  Current,
  Archived,
}

export const AlertsActions = createActionGroup({
  source: 'Alerts',
  events: {
    'Enter Page': emptyProps(),
    'Change Tab': props<{ newTab: AlertsTabEnum }>(),
    'Decrement Notifications Badge': emptyProps(),
    /** `id` is the notification's id in the inbox. It is missing if the realtime message was about an alert. */
    'Increment Notifications Badge': props<{ alertId?: number; id?: number }>(),
    'Mark As Read': props<{ alert: AlertRecord }>(),
    'Fetch Unread Notification Count': emptyProps(),
    /** `newest` is the first page of the counted notifications, and so may lack older ones. */
    'Update Stored Notification Count': props<{ count: number; newest?: NotificationRecord[] }>(),
    'Realtime New Alert': props<{ alert: AlertRecord }>(),
    'Fetch Alerts': emptyProps(),
  },
});

export const AlertsApiActions = createActionGroup({
  source: 'Alerts Api',
  events: {
    'Fetch Alerts Success': props<{ alerts: AlertRecord[] }>(),
    'Fetch Alerts Failure': props<{ error: unknown }>(),
    'Archive Success': emptyProps(),
    'Archive All Success': emptyProps(),
    'Unarchive Success': emptyProps(),
    'Mark As Read Success': emptyProps(),
    'Mark Alert As Read Success': props<{ alert: AlertRecord }>(),
    'Mark All As Read Success': emptyProps(),
    'Mark As Read Failure': props<{ error: unknown }>(),
  },
});

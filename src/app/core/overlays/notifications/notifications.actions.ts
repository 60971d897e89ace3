import { createActionGroup, props } from '@ngrx/store';
import type { InAppNotification } from './notification.model';

export const NotificationsActions = createActionGroup({
  source: 'Notifications',
  events: {
    'Show Notification': props<{ notification: InAppNotification }>(),
    'Dismiss Notification': props<{ id: string }>(),
    'Notification Clicked': props<{ id: string }>(),
    'Notification Actioned': props<{ id: string }>(),
    'Api Driven Notification Actioned': props<{ id: string; customDeeplink?: string | null; canMarkAsRead: boolean }>(),
    'Alert Link Pressed': props<{ url: string }>(),
  },
});

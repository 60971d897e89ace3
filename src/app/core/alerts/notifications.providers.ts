import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NotificationsEffects } from './notifications.effects';

export function provideNotifications() {
  return [provideState(notificationsFeature), provideEffects(NotificationsEffects)];
}

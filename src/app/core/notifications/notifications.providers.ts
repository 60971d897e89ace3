import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NotificationsEffects } from './notifications.effects';
import { notificationsFeature } from './notifications.reducer';

export function provideNotifications() {
  return [provideState(notificationsFeature), provideEffects(NotificationsEffects)];
}

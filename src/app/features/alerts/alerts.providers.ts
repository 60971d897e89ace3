import { provideBadgeCount } from '@core/badges/badge-counts.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { AlertAnnouncementsEffects } from './data/alert-announcements.effects';
import { AlertsEffects } from './data/alerts.effects';
import { alertsFeature } from './data/alerts.reducer';

export function provideAlerts() {
  return [
    provideState(alertsFeature),
    provideEffects(AlertsEffects, AlertAnnouncementsEffects),
    provideBadgeCount('alerts', alertsFeature.selectUnreadNotificationCount),
  ];
}

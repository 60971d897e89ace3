import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { alertsFeature } from './alerts.reducer';

@Service()
export class AlertsFacadeService extends StoreFacade {
  getCurrentTab() {
    return this.store.select(alertsFeature.selectCurrentTab);
  }

  /** Newest first. */
  getUnreadPopupAlerts() {
    return this.store.select(alertsFeature.selectUnreadPopupAlerts);
  }

  /** The number of unread notifications in the person's inbox. */
  getBadgeNumber() {
    return this.store.select(alertsFeature.selectUnreadNotificationCount);
  }
}

import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { map } from 'rxjs';
import { notificationsFeature } from './notifications.reducer';

@Service()
export class NotificationsFacadeService extends StoreFacade {
  getNotifications() {
    return this.store.select(notificationsFeature.selectAll);
  }

  getNotification(id: string) {
    return this.getNotifications().pipe(map((cards) => cards.find((card) => card.id === id)));
  }
}

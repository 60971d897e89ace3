import { Service } from '@angular/core';
import { map } from 'rxjs';
import { StoreFacade } from '../store/store-facade';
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

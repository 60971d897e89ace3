import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { createEntityAdapter } from '@ngrx/entity';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { InAppNotification } from './notification.model';
import { NotificationsActions } from './notifications.actions';

const adapter = createEntityAdapter<InAppNotification>();
const SERVER_CARD_ACTION = NotificationsActions.apiDrivenNotificationActioned.type;
/** If there are more cards, the oldest close, to keep a phone's screen free. The inbox contains all notifications. */
const MAX_SERVER_CARDS = 3;

export const notificationsFeature = createFeature({
  name: 'notifications',
  reducer: createReducer(
    adapter.getInitialState(),
    on(NotificationsActions.showNotification, (state, { notification }) => {
      const cards = adapter.addOne(notification, state);
      const serverCards = cards.ids.filter((id) => cards.entities[id]?.action?.type === SERVER_CARD_ACTION);
      return adapter.removeMany(serverCards.slice(0, -MAX_SERVER_CARDS).map(String), cards);
    }),
    on(NotificationsActions.dismissNotification, (state, { id }) => adapter.removeOne(id, state)),
    // Removes the notification cards, because the next user must not see them. Keeps toasts, which are silent cards,
    // because a toast may say why the login ended.
    on(...LOGIN_ENDED, (state) => adapter.removeMany((card) => !card.silent, state)),
  ),
  extraSelectors: ({ selectNotificationsState }) => ({
    selectAll: adapter.getSelectors(selectNotificationsState).selectAll,
  }),
});

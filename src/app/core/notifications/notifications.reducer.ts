import { createEntityAdapter } from '@ngrx/entity';
import { createFeature, createReducer, on } from '@ngrx/store';
import { LOGIN_ENDED } from '../authentication/login-ended';
import type { InAppNotification } from './notification.model';
import { NotificationsActions } from './notifications.actions';

const adapter = createEntityAdapter<InAppNotification>();

export const notificationsFeature = createFeature({
  name: 'notifications',
  reducer: createReducer(
    adapter.getInitialState(),
    on(NotificationsActions.showNotification, (state, { notification }) => adapter.addOne(notification, state)),
    on(NotificationsActions.dismissNotification, (state, { id }) => adapter.removeOne(id, state)),
    // Personal cards must not meet the next user. Toasts stay: one of them may say why the login ended.
    on(...LOGIN_ENDED, (state) => adapter.removeMany((card) => !card.silent, state)),
  ),
  extraSelectors: ({ selectNotificationsState }) => ({
    selectAll: adapter.getSelectors(selectNotificationsState).selectAll,
  }),
});

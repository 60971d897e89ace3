import type { AlertRecord } from '@core/alerts/alert.model';
import { AlertsActions, AlertsApiActions, AlertsTabEnum } from '@core/alerts/alerts.actions';
import { AlertTypeEnum } from '@core/models/api-models';
import { createEntityAdapter, type EntityState } from '@ngrx/entity';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';

interface AlertsState {
  currentTab: AlertsTabEnum | undefined;
  unreadNotificationCount: number;
  /** Newest first. */
  alerts: EntityState<AlertRecord>;
}

const adapter = createEntityAdapter<AlertRecord>({
  sortComparer: (one, other) => Date.parse(other.start) - Date.parse(one.start),
});

const initialState: AlertsState = {
  currentTab: undefined,
  unreadNotificationCount: 0,
  alerts: adapter.getInitialState(),
};

function countedBy(change: number, state: AlertsState): AlertsState {
  return { ...state, unreadNotificationCount: Math.max(0, state.unreadNotificationCount + change) };
}

export const alertsFeature = createFeature({
  name: 'alerts',
  reducer: createReducer(
    initialState,
    on(AlertsActions.enterPage, (state) => ({ ...state, currentTab: AlertsTabEnum.Current })),
    on(AlertsActions.changeTab, (state, { newTab }) => ({ ...state, currentTab: newTab })),
    on(AlertsApiActions.fetchAlertsSuccess, (state, { alerts }) => ({
      ...state,
      alerts: adapter.upsertMany(alerts, state.alerts),
    })),
    on(AlertsActions.realtimeNewAlert, (state, { alert }) => ({
      ...state,
      alerts: adapter.addOne(alert, state.alerts),
    })),
    on(AlertsActions.updateStoredNotificationCount, (state, { count }) => ({
      ...state,
      unreadNotificationCount: count,
    })),
    on(AlertsActions.incrementNotificationsBadge, (state) => countedBy(1, state)),
    on(AlertsActions.decrementNotificationsBadge, (state) => countedBy(-1, state)),
    on(AlertsApiActions.markAlertAsReadSuccess, (state, { alert: { id } }) =>
      countedBy(-1, { ...state, alerts: adapter.updateOne({ id, changes: { read: true } }, state.alerts) }),
    ),
  ),
  extraSelectors: ({ selectAlerts }) => ({
    selectUnreadPopupAlerts: createSelector(adapter.getSelectors(selectAlerts).selectAll, (alerts) =>
      alerts.filter(({ read, alert_type }) => !read && alert_type === AlertTypeEnum.Popup),
    ),
  }),
});

import type { AlertRecord } from '@core/alerts/alert.model';
import { AlertsActions, AlertsApiActions, AlertsTabEnum } from '@core/alerts/alerts.actions';
import { AlertTypeEnum } from '@core/models/api-models';
import { createEntityAdapter, type EntityState } from '@ngrx/entity';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';

interface AlertsState {
  currentTab: AlertsTabEnum | undefined;
  unreadNotificationCount: number;
  /** Ids of alerts that the count leaves out: those read here, and popups that have just come. */
  uncounted: readonly number[];
  /** Newest first. */
  alerts: EntityState<AlertRecord>;
}

const adapter = createEntityAdapter<AlertRecord>({
  sortComparer: (one, other) => Date.parse(other.start) - Date.parse(one.start),
});

const initialState: AlertsState = {
  currentTab: undefined,
  unreadNotificationCount: 0,
  uncounted: [],
  alerts: adapter.getInitialState(),
};

function countedBy(change: number, state: AlertsState): AlertsState {
  return { ...state, unreadNotificationCount: Math.max(0, state.unreadNotificationCount + change) };
}

/** An alert can be read in its popup, on its card and in the inbox, and lowers the count once. */
function readAlert(state: AlertsState, id: number): AlertsState {
  const alerts = adapter.updateOne({ id, changes: { read: true } }, state.alerts);
  if (state.uncounted.includes(id)) return { ...state, alerts };
  return countedBy(-1, { ...state, alerts, uncounted: [...state.uncounted, id] });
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
      uncounted: alert.alert_type === AlertTypeEnum.Popup ? [...state.uncounted, alert.id] : state.uncounted,
    })),
    on(AlertsActions.updateStoredNotificationCount, (state, { count }) => ({
      ...state,
      unreadNotificationCount: count,
      uncounted: state.uncounted.filter((id) => state.alerts.entities[id]?.read),
    })),
    on(AlertsActions.incrementNotificationsBadge, (state) => countedBy(1, state)),
    on(AlertsActions.decrementNotificationsBadge, (state) => countedBy(-1, state)),
    on(AlertsApiActions.markAlertAsReadSuccess, (state, { alert }) => readAlert(state, alert.id)),
    on(AlertsApiActions.markAllAsReadSuccess, AlertsApiActions.archiveAllSuccess, (state) => ({
      ...state,
      alerts: adapter.map((alert) => ({ ...alert, read: true }), state.alerts),
      uncounted: state.alerts.ids.map(Number),
    })),
  ),
  extraSelectors: ({ selectAlerts }) => ({
    selectUnreadPopupAlerts: createSelector(adapter.getSelectors(selectAlerts).selectAll, (alerts) =>
      alerts.filter(({ read, alert_type }) => !read && alert_type === AlertTypeEnum.Popup),
    ),
  }),
});

import type { AlertRecord } from '@core/api/models/alert.model';
import { AlertTypeEnum } from '@core/api/models/api-models';
import { AlertsActions, AlertsApiActions, AlertsTabEnum } from '@core/overlays/notifications/alerts.actions';
import { createEntityAdapter, type EntityState } from '@ngrx/entity';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';

interface AlertsState {
  currentTab: AlertsTabEnum | undefined;
  unreadNotificationCount: number;
  /**
   * Whether each inbox row is included in the unread count, by the key from `keyOf`. `false` for alerts that were read
   * in this browser tab, and for popups that have just arrived.
   */
  counted: Readonly<Record<string, boolean>>;
  /** Newest first. */
  alerts: EntityState<AlertRecord>;
}

const adapter = createEntityAdapter<AlertRecord>({
  sortComparer: (one, other) => Date.parse(other.start) - Date.parse(one.start),
});

const initialState: AlertsState = {
  currentTab: undefined,
  unreadNotificationCount: 0,
  counted: {},
  alerts: adapter.getInitialState(),
};

function changeCount(change: number, state: AlertsState): AlertsState {
  return { ...state, unreadNotificationCount: Math.max(0, state.unreadNotificationCount + change) };
}

/**
 * Returns the key of an inbox row: its alert's id or, without an alert, the row's own id. The prefix is needed because
 * a row's id may equal an alert's id.
 */
const keyOf = (alertId?: number, id?: number) => String(alertId ?? `row ${id}`);

/**
 * Increments the unread count only once for each alert, even if two messages announce it: one for the alert, and one
 * for its inbox row. After a lost connection, these messages may arrive when the alert has already been counted or
 * read.
 */
function countOnce(state: AlertsState, key: string): AlertsState {
  if (state.counted[key] || state.alerts.entities[key]?.read) return state;
  return changeCount(1, { ...state, counted: { ...state.counted, [key]: true } });
}

/**
 * Marks an alert as read. Decrements the unread count only once for each alert, even if the user reads it in several
 * places: in its popup, on its card and in the inbox.
 */
function withReadAlert(state: AlertsState, id: number): AlertsState {
  const alerts = adapter.updateOne({ id, changes: { read: true } }, state.alerts);
  if (state.counted[id] === false) return { ...state, alerts };
  return changeCount(-1, { ...state, alerts, counted: { ...state.counted, [id]: false } });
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
      counted: alert.alert_type === AlertTypeEnum.Popup ? { [alert.id]: false, ...state.counted } : state.counted,
    })),
    on(AlertsActions.updateStoredNotificationCount, (state, { count, newest = [] }) => ({
      ...state,
      unreadNotificationCount: count,
      counted: Object.fromEntries([
        ...Object.keys(state.counted).map((key) => [key, !state.alerts.entities[key]?.read] as const),
        ...newest.map(({ alert, id }) => [keyOf(alert?.id, id), true] as const),
      ]),
    })),
    on(AlertsActions.incrementNotificationsBadge, (state, { alertId, id }) => countOnce(state, keyOf(alertId, id))),
    on(AlertsActions.decrementNotificationsBadge, (state) => changeCount(-1, state)),
    on(AlertsApiActions.markAlertAsReadSuccess, (state, { alert }) => withReadAlert(state, alert.id)),
    on(AlertsApiActions.markAllAsReadSuccess, AlertsApiActions.archiveAllSuccess, (state) => ({
      ...state,
      alerts: adapter.map((alert) => ({ ...alert, read: true }), state.alerts),
      counted: { ...state.counted, ...Object.fromEntries(state.alerts.ids.map((id) => [id, false])) },
    })),
  ),
  extraSelectors: ({ selectAlerts }) => ({
    selectUnreadPopupAlerts: createSelector(adapter.getSelectors(selectAlerts).selectAll, (alerts) =>
      alerts.filter(({ read, alert_type }) => !read && alert_type === AlertTypeEnum.Popup),
    ),
  }),
});

import type { TriggerObserver } from '@core/navigation/event-triggers/trigger-observer.model';
import type { AppAction } from '@core/navigation/organiser-actions/app-action.model';
import { eventState } from '../../platform/event';

export const actionsOf = eventState((): AppAction[] => [
  { id: 1, action: 'OPEN_DIALOG', value: 'Looking good! People find you much sooner with a picture.' },
]);

export const observersOf = eventState((): TriggerObserver[] => [
  { id: 1, event_type: 'PROFILE_PICTURE_UPLOADED', value: '', actions: [1] },
]);

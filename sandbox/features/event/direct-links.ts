import type { AppAction } from '@core/navigation/organiser-actions/app-action.model';
import { eventState } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';

const OPENING_KEYNOTE_ID = 102;

export const directLinksOf = eventState((): { id: number; actions: AppAction[] }[] => [
  { id: MODULE_IDS.directLink, actions: [{ id: 1, action: 'OPEN_SESSION', value: String(OPENING_KEYNOTE_ID) }] },
]);

import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { NavigationHistoryItem } from './navigation-history.model';

export const NavigationHistoryActions = createActionGroup({
  source: 'Navigation History',
  events: {
    Stamp: emptyProps(),
    'Stamp Success': props<{ item: NavigationHistoryItem }>(),
    Forget: emptyProps(),
    Back: emptyProps(),
  },
});

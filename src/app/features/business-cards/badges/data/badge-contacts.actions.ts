import type { TablePage } from '@core/api/http/api.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { BadgeContactsOrder } from './badge-api.service';
import type { BadgeContact } from './badge.model';

export const UserBadgeContactsPageActions = createActionGroup({
  source: 'User Badge Contacts Page',
  events: {
    'Leave Page': emptyProps(),
    'Get Contacts': emptyProps(),
    'Get Contacts Success': props<{ response: TablePage<BadgeContact> }>(),
    'Get Contacts Failure': props<{ error: unknown }>(),
    'Open Scan Modal': emptyProps(),
    'Badge Scanned': props<{ code: string }>(),
    'Add Contact Success': props<{ person: BadgeContact }>(),
    'Add Contact Failure': props<{ error: unknown; code: string }>(),
    'Delete Contact': props<{ personId: number }>(),
    'Delete Contact Success': props<{ personId: number }>(),
    'Delete Contact Failure': props<{ error: unknown }>(),
    'Submit Search': props<{ search: string }>(),
    'Set Order': props<{ order: BadgeContactsOrder }>(),
  },
});

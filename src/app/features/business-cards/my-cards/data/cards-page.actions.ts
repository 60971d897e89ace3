import type { TablePage } from '@core/api/http/api.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { BusinessCardRequest } from '../../data/business-card.model';
import type { OffsetList } from '../../data/offset-list';
import type { ContactsOrdering } from './user-business-cards-api.service';

export interface ContactsState extends OffsetList<BusinessCardRequest> {
  selected: number | null;
  /** Whether the search field is open. */
  searching: boolean;
  search: string | null;
  ordering: ContactsOrdering;
}

export const UserBusinessCardsPageActions = createActionGroup({
  source: 'User Business Cards Page',
  events: {
    /**
     * `contacts` is the contacts list as the user left it. Set only if the user returns with the browser's Back button.
     */
    'Enter Page': props<{ contacts?: ContactsState }>(),
    'Leave Page': emptyProps(),
    'Get Contacts': emptyProps(),
    /** A reload of the whole list: `response` replaces all loaded contacts. */
    'Contacts Read': props<{ response: TablePage<BusinessCardRequest> }>(),
    'Get Contacts Success': props<{ response: TablePage<BusinessCardRequest> }>(),
    'Get Contacts Failure': props<{ error: unknown }>(),
    'Select Contact': props<{ contact: BusinessCardRequest }>(),
    'Toggle Contacts Searching': emptyProps(),
    'Set Contacts Search': props<{ search: string | null }>(),
    'Set Contacts Ordering': props<{ ordering: ContactsOrdering }>(),
    'Get Requests': emptyProps(),
    /** A reload of the whole list: `response` replaces all loaded requests. */
    'Requests Read': props<{ response: TablePage<BusinessCardRequest> }>(),
    'Get Requests Success': props<{ response: TablePage<BusinessCardRequest> }>(),
    'Get Requests Failure': props<{ error: unknown }>(),
    'Accept Request': props<{ request: BusinessCardRequest }>(),
    'Accept Request Success': props<{ request: BusinessCardRequest }>(),
    'Accept Request Failure': props<{ error: unknown }>(),
    'Decline Request': props<{ request: BusinessCardRequest }>(),
    'Decline Request Success': props<{ request: BusinessCardRequest }>(),
    'Decline Request Failure': props<{ error: unknown }>(),
    'View Profile Request': props<{ request: BusinessCardRequest }>(),
    'Go To Edit Page': emptyProps(),
    'Toggle Card Flipped': emptyProps(),
    'Open Scanner': emptyProps(),
    'Phone Selected Contact': emptyProps(),
    'Email Selected Contact': emptyProps(),
    'Open Selected Contact Notes': emptyProps(),
    'Download Selected Contact': emptyProps(),
    'Delete Selected Contact': emptyProps(),
    'Process Scan Result': props<{ result: string }>(),
    'Process Scan Result Success': props<{ request: BusinessCardRequest }>(),
    'Process Scan Result Failure': props<{ error: unknown; result: string }>(),
    'Delete Contact': props<{ id: number }>(),
    'Delete Contact Success': props<{ id: number }>(),
    'Delete Contact Failure': props<{ error: unknown }>(),
    'Download Contact': props<{ id: number }>(),
    'Download Contact Success': props<{ id: number }>(),
    'Download Contact Failure': props<{ error: unknown }>(),
    'Download All Contacts': emptyProps(),
    'Download All Contacts Success': emptyProps(),
    'Download All Contacts Failure': props<{ error: unknown }>(),
    'Open Notes Modal': props<{ contact: BusinessCardRequest }>(),
    'Contact Read': props<{ contact: BusinessCardRequest }>(),
    'Update Contact': props<{ id: number; contact: BusinessCardRequest; update: Pick<BusinessCardRequest, 'notes'> }>(),
    'Update Contact Success': props<{ contact: BusinessCardRequest }>(),
    'Update Contact Failure': props<{ error: unknown }>(),
  },
});

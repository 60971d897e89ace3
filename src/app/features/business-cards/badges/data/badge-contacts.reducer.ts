import { createFeature, createReducer, on } from '@ngrx/store';
import {
  EMPTY_LIST,
  PAGE_REQUESTED_STATE,
  PAGE_FAILED_STATE,
  withAddedRows,
  withoutRow,
  withMergedRows,
  type OffsetList,
} from '../../data/offset-list';
import { UserBadgeContactsOrderEnum, type BadgeContactsOrder } from './badge-api.service';
import { UserBadgeContactsPageActions as Page } from './badge-contacts.actions';
import type { BadgeContact } from './badge.model';

interface BadgeContactsState extends OffsetList<BadgeContact> {
  /** The sort order, which is kept when the user leaves the page and returns. */
  order: BadgeContactsOrder;
  search: string;
}

const initialState: BadgeContactsState = { ...EMPTY_LIST, order: UserBadgeContactsOrderEnum.MostRecent, search: '' };

export const userBadgeContactsFeature = createFeature({
  name: 'userBadgeContacts',
  reducer: createReducer(
    initialState,
    on(Page.getContacts, (state) => ({ ...state, ...PAGE_REQUESTED_STATE })),
    on(Page.getContactsSuccess, (state, { response }) => ({
      ...state,
      ...withAddedRows(withMergedRows(state, response.results), response),
    })),
    on(Page.getContactsFailure, (state) => ({ ...state, ...PAGE_FAILED_STATE })),
    on(Page.addContactSuccess, (state, { person }) => ({
      ...state,
      rows: [person, ...state.rows.filter(({ id }) => id !== person.id)],
    })),
    on(Page.deleteContactSuccess, (state, { personId }) => ({ ...state, ...withoutRow(state, personId) })),
    on(Page.submitSearch, (state, { search }) => ({ ...state, ...EMPTY_LIST, search })),
    on(Page.setOrder, (state, { order }) => ({ ...state, ...EMPTY_LIST, order })),
  ),
});

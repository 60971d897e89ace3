import { createFeature, createReducer, on } from '@ngrx/store';
import {
  EMPTY_LIST,
  PAGE_REQUESTED,
  PAGE_FAILED,
  rowsAdded,
  rowRemoved,
  rowsMerged,
  type OffsetList,
} from '../../data/offset-list';
import { UserBadgeContactsOrderEnum, type BadgeContactsOrder } from './badge-api.service';
import { UserBadgeContactsPageActions as Page } from './badge-contacts.actions';
import type { BadgeContact } from './badge.model';

interface BadgeContactsState extends OffsetList<BadgeContact> {
  /** The sort order, which is kept when the user closes and reopens the page. */
  order: BadgeContactsOrder;
  search: string;
}

const initialState: BadgeContactsState = { ...EMPTY_LIST, order: UserBadgeContactsOrderEnum.MostRecent, search: '' };

export const userBadgeContactsFeature = createFeature({
  name: 'userBadgeContacts',
  reducer: createReducer(
    initialState,
    on(Page.getContacts, (state) => ({ ...state, ...PAGE_REQUESTED })),
    on(Page.getContactsSuccess, (state, { response }) => ({
      ...state,
      ...rowsAdded(rowsMerged(state, response.results), response),
    })),
    on(Page.getContactsFailure, (state) => ({ ...state, ...PAGE_FAILED })),
    on(Page.addContactSuccess, (state, { person }) => ({
      ...state,
      rows: [person, ...state.rows.filter(({ id }) => id !== person.id)],
    })),
    on(Page.deleteContactSuccess, (state, { personId }) => ({ ...state, ...rowRemoved(state, personId) })),
    on(Page.submitSearch, (state, { search }) => ({ ...state, ...EMPTY_LIST, search })),
    on(Page.setOrder, (state, { order }) => ({ ...state, ...EMPTY_LIST, order })),
  ),
});

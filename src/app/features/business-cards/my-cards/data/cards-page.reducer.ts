import { createReducer, on } from '@ngrx/store';
import type { BusinessCardRequest } from '../../data/business-card.model';
import {
  EMPTY_LIST,
  hasRow,
  PAGE_REQUESTED_STATE,
  PAGE_FAILED_STATE,
  withAddedRows,
  withoutRow,
  withMergedRows,
  type OffsetList,
} from '../../data/offset-list';
import { UserBusinessCardsPageActions as Page, type ContactsState } from './cards-page.actions';
import { BusinessCardContactsOrderingEnum } from './user-business-cards-api.service';

export interface CardsPageState {
  /** Whether the user's own card shows its back, with the QR code. */
  flipped: boolean;
  requests: OffsetList<BusinessCardRequest>;
  contacts: ContactsState;
}

const initialState: CardsPageState = {
  flipped: false,
  requests: EMPTY_LIST,
  contacts: {
    ...EMPTY_LIST,
    selected: null,
    searching: false,
    search: null,
    ordering: BusinessCardContactsOrderingEnum.MostRecent,
  },
};

/**
 * Creates a new `rows` array each time, so that a pending `reloadRows` notices the change and discards its response.
 */
const clearedRows = () => ({ rows: [], offset: 0, selected: null });

function withContacts(state: CardsPageState, changes: Partial<ContactsState>): CardsPageState {
  return { ...state, contacts: { ...state.contacts, ...changes } };
}

function withContact(state: CardsPageState, contact: BusinessCardRequest): CardsPageState {
  const { rows, total, ordering } = state.contacts;
  if (hasRow(state.contacts, contact)) return state;
  const isNewestFirst = ordering === BusinessCardContactsOrderingEnum.MostRecent;
  return withContacts(state, {
    rows: isNewestFirst ? [contact, ...rows] : [...rows, contact],
    total: total + 1,
    selected: selectedIdOr(state, contact),
  });
}

/**
 * Returns the id of the selected contact. If that contact isn't in the list, returns the id of `first`, so that the
 * page always shows a contact.
 */
function selectedIdOr({ contacts: { rows, selected } }: CardsPageState, first: BusinessCardRequest | undefined) {
  return rows.some(({ id }) => id === selected) ? selected : (first?.id ?? null);
}

function withoutRequest(state: CardsPageState, { id }: BusinessCardRequest): CardsPageState {
  return { ...state, requests: withoutRow(state.requests, id) };
}

export const cardsPageReducer = createReducer(
  initialState,
  on(Page.leavePage, () => initialState),
  // Also resets the state when the page opens, because a response that came after the last visit may have added rows.
  on(Page.enterPage, (_, { contacts }) => ({
    ...initialState,
    requests: { ...EMPTY_LIST, ...PAGE_REQUESTED_STATE },
    contacts: { ...(contacts ?? initialState.contacts), ...PAGE_REQUESTED_STATE },
  })),
  on(Page.toggleCardFlipped, (state) => ({ ...state, flipped: !state.flipped })),

  on(Page.getRequests, (state) => ({ ...state, requests: { ...state.requests, ...PAGE_REQUESTED_STATE } })),
  on(Page.getRequestsSuccess, (state, { response }) => ({
    ...state,
    requests: withAddedRows(state.requests, response),
  })),
  on(Page.requestsRead, (state, { response }) => ({ ...state, requests: withAddedRows(EMPTY_LIST, response) })),
  on(Page.getRequestsFailure, (state) => ({ ...state, requests: { ...state.requests, ...PAGE_FAILED_STATE } })),
  on(Page.acceptRequestSuccess, Page.processScanResultSuccess, (state, { request }) =>
    withContact(withoutRequest(state, request), request),
  ),
  on(Page.declineRequestSuccess, (state, { request }) => withoutRequest(state, request)),

  on(Page.getContacts, (state) => withContacts(state, PAGE_REQUESTED_STATE)),
  on(Page.getContactsSuccess, (state, { response }) =>
    withContacts(state, {
      ...withAddedRows(state.contacts, response),
      selected: selectedIdOr(state, response.results[0]),
    }),
  ),
  on(Page.contactsRead, (state, { response }) => {
    const read = withContacts(state, withAddedRows(EMPTY_LIST, response));
    return withContacts(read, { selected: selectedIdOr(read, response.results[0]) });
  }),
  on(Page.getContactsFailure, (state) => withContacts(state, PAGE_FAILED_STATE)),
  on(Page.contactRead, Page.updateContactSuccess, (state, { contact }) =>
    withContacts(state, withMergedRows(state.contacts, [contact])),
  ),
  on(Page.deleteContactSuccess, (state, { id }) => withContacts(state, withoutRow(state.contacts, id))),
  on(Page.selectContact, (state, { contact }) => withContacts(state, { selected: contact.id })),
  on(Page.toggleContactsSearching, (state) => withContacts(state, { searching: !state.contacts.searching })),
  on(Page.setContactsSearch, (state, { search }) => withContacts(state, { ...clearedRows(), search })),
  on(Page.setContactsOrdering, (state, { ordering }) => withContacts(state, { ...clearedRows(), ordering })),
);

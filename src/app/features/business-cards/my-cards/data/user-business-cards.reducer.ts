import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import type { BusinessCardSettings } from '../../data/business-card.model';
import { UserBusinessCardsEditPageActions as Edit } from '../../data/business-cards.actions';
import { pageReducer, type PageState } from './page.reducer';

interface EditState {
  appSettings?: BusinessCardSettings;
  appDesign?: BusinessCardDesign;
  /** What has become of it, if the form on show has been sent and not stored. */
  lastSave?: 'sending' | 'failed';
}

const editReducer = createReducer<EditState>(
  {},
  on(Edit.getAppBusinessCardSettingsSuccess, (state, { settings }) => ({ ...state, appSettings: settings })),
  on(Edit.getAppBusinessCardDesignSuccess, (state, { design }) => ({ ...state, appDesign: design })),
  on(Edit.enterPage, Edit.saveMyCardSuccess, (state) => ({ ...state, lastSave: undefined })),
  on(Edit.saveMyCard, (state): EditState => ({ ...state, lastSave: 'sending' })),
  on(Edit.saveMyCardFailure, (state): EditState => ({ ...state, lastSave: 'failed' })),
);

export const userBusinessCardsFeature = createFeature({
  name: 'userBusinessCards',
  reducer: combineReducers<{ page: PageState; edit: EditState }>({ page: pageReducer, edit: editReducer }),
  extraSelectors: ({ selectPage, selectEdit }) => {
    const selectContacts = createSelector(selectPage, ({ contacts }) => contacts);
    return {
      selectContacts,
      selectContactsSelected: createSelector(selectContacts, ({ rows, selected }) =>
        rows.find(({ id }) => id === selected),
      ),
      selectContactsWithoutSelected: createSelector(selectContacts, ({ rows, selected }) =>
        rows.filter(({ id }) => id !== selected),
      ),
      selectRequests: createSelector(selectPage, ({ requests }) => requests),
      selectAppSettings: createSelector(selectEdit, ({ appSettings }) => appSettings),
      selectLastSave: createSelector(selectEdit, ({ lastSave }) => lastSave),
    };
  },
});

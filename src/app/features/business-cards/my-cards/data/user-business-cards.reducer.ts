import { combineReducers, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type { BusinessCardDesign } from '@shared/business-card/business-card-design.model';
import type { BusinessCardSettings } from '../../data/business-card.model';
import { UserBusinessCardsEditPageActions as Edit } from '../../data/business-cards.actions';
import { cardsPageReducer, type CardsPageState } from './cards-page.reducer';

interface EditState {
  appSettings?: BusinessCardSettings;
  appDesign?: BusinessCardDesign;
}

const editReducer = createReducer<EditState>(
  {},
  on(Edit.getAppBusinessCardSettingsSuccess, (state, { settings }) => ({ ...state, appSettings: settings })),
  on(Edit.getAppBusinessCardDesignSuccess, (state, { design }) => ({ ...state, appDesign: design })),
);

export const userBusinessCardsFeature = createFeature({
  name: 'userBusinessCards',
  reducer: combineReducers<{ page: CardsPageState; edit: EditState }>({ page: cardsPageReducer, edit: editReducer }),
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
    };
  },
});

import { filterItemsByTerm } from '@core/collections/filter-items';
import {
  initialListState,
  listLoaded,
  listSearched,
  loadFailed,
  refreshStarted,
  type ListState,
} from '@core/loading/list-state';
import type { Document } from '@core/models/document.model';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { DocumentsApiActions, DocumentsPageActions } from './documents.actions';

interface DocumentsState extends ListState<Document> {
  moduleId: number | null;
}

const initialState: DocumentsState = { ...initialListState(), moduleId: null };

export const documentsFeature = createFeature({
  name: 'documents',
  reducer: createReducer(
    initialState,
    on(DocumentsPageActions.enterPage, (_, { moduleId }) => ({ ...initialState, moduleId })),
    on(DocumentsPageActions.leavePage, () => initialState),
    on(DocumentsPageActions.refreshPageData, refreshStarted),
    on(DocumentsPageActions.submitSearch, listSearched),
    on(DocumentsApiActions.getDocumentsPageDataSuccess, (state, { documents, documentModule }) =>
      listLoaded(state, documentModule.module === state.moduleId ? documents : []),
    ),
    on(DocumentsApiActions.getDocumentsPageDataFailure, loadFailed),
  ),
  extraSelectors: ({ selectStatus, selectRows, selectSearchTerm }) => ({
    selectListView: createSelector(selectStatus, selectRows, selectSearchTerm, (status, rows, term) => ({
      status,
      documents: filterItemsByTerm(rows, term, ['name']),
    })),
  }),
});

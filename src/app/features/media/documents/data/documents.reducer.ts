import type { Document } from '@core/api/models/document.model';
import {
  initialListState,
  listLoaded,
  listSearched,
  loadFailed,
  refreshStarted,
  type ListState,
} from '@core/data/loading/list-state';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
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

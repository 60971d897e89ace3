import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it } from 'vitest';
import { DocumentsPageActions } from './documents.actions';
import { DocumentsEffects } from './documents.effects';
import { documentsFeature } from './documents.reducer';

it('keeps the documents when a refresh fails, and cancels a refresh when another module opens', () => {
  const { respond, dispatch, read, respondWithError, requests, toasts } = setUpStore(
    provideState(documentsFeature),
    provideEffects(DocumentsEffects),
  );
  const documents = [{ id: 1, name: 'Annual report' }];

  dispatch(DocumentsPageActions.enterPage({ moduleId: 4 }));
  respond('/modules/4/document/documents/', documents);
  respond('/modules/4/document/', { module: 4 });
  dispatch(DocumentsPageActions.refreshPageData({ moduleId: 4 }));
  respondWithError('/modules/4/document/documents/');
  expect(read(documentsFeature.selectListView)).toEqual({ status: 'loaded', documents });
  expect(toasts()).toHaveLength(1);

  dispatch(DocumentsPageActions.refreshPageData({ moduleId: 4 }));
  dispatch(DocumentsPageActions.enterPage({ moduleId: 5 }));
  expect(requests('/modules/4/')).toEqual([]);
  expect(read(documentsFeature.selectListView)).toEqual({ status: 'loading', documents: [] });
});

import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { createEffect } from '@ngrx/effects';
import { forkJoin, map } from 'rxjs';
import { DocumentsApiService } from './documents-api.service';
import { DocumentsApiActions, DocumentsPageActions } from './documents.actions';
import { DocumentsService } from './documents.service';

@Injectable()
export class DocumentsEffects {
  private readonly api = inject(DocumentsApiService);
  private readonly documents = inject(DocumentsService);

  readonly documentsPageData$ = createEffect(() =>
    readLatest({
      on: [DocumentsPageActions.enterPage, DocumentsPageActions.refreshPageData],
      until: [DocumentsPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, appName) =>
        forkJoin({
          documents: this.api.getModuleDocuments(appName, moduleId),
          documentModule: this.api.getDocumentModule(appName, moduleId),
        }).pipe(map(DocumentsApiActions.getDocumentsPageDataSuccess)),
      failure: DocumentsApiActions.getDocumentsPageDataFailure,
    }),
  );

  readonly openDocument$ = createSideEffect(
    [DocumentsPageActions.selectDocument],
    ({ documentId, documentLink }) => void this.documents.openDocument(documentId, documentLink),
  );
}

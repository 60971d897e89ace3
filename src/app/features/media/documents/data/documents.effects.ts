import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { ToastService } from '@core/notifications/toast.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, forkJoin, map, of, switchMap, takeUntil, tap } from 'rxjs';
import { DocumentsApiService } from './documents-api.service';
import { DocumentsApiActions, DocumentsPageActions } from './documents.actions';
import { DocumentsService } from './documents.service';

@Injectable()
export class DocumentsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(DocumentsApiService);
  private readonly appName = injectAppName();
  private readonly documents = inject(DocumentsService);
  private readonly toasts = inject(ToastService);

  readonly documentsPageData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(DocumentsPageActions.enterPage, DocumentsPageActions.refreshPageData),
      switchMap(({ moduleId }) =>
        forkJoin({
          documents: this.api.getModuleDocuments(this.appName(), moduleId),
          documentModule: this.api.getDocumentModule(this.appName(), moduleId),
        }).pipe(
          map(DocumentsApiActions.getDocumentsPageDataSuccess),
          catchError((error: unknown) => {
            this.toasts.errorUnlessAnnounced(error);
            return of(DocumentsApiActions.getDocumentsPageDataFailure({ error }));
          }),
          takeUntil(this.actions$.pipe(ofType(DocumentsPageActions.leavePage))),
        ),
      ),
    ),
  );

  readonly openDocument$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(DocumentsPageActions.selectDocument),
        tap(({ documentId, documentLink }) => void this.documents.openDocument(documentId, documentLink)),
      ),
    { dispatch: false },
  );
}

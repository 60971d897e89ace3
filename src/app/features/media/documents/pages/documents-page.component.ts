import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Document } from '@core/api/models/document.model';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { DocumentsFacadeService } from '../data/documents-facade.service';
import { DocumentsPageActions } from '../data/documents.actions';
import { DocumentsListComponent } from '../ui/documents-list.component';

@Component({
  selector: 'pv-documents',
  imports: [DocumentsListComponent, ModuleListComponent],
  template: `
    <pv-module-list
      emptyMessage="DOCUMENTS_NO_RESULTS"
      [status]="view().status"
      [empty]="!view().documents.length"
      (refresh)="refresh()"
      (searched)="search($event)"
    >
      <pv-documents-list [documents]="view().documents" (tapDocument)="open($event)" />
    </pv-module-list>
  `,
})
export class DocumentsPageComponent {
  private readonly documents = inject(DocumentsFacadeService);
  private readonly moduleId = onModulePage({
    enter: (moduleId) => this.documents.dispatch(DocumentsPageActions.enterPage({ moduleId })),
    leave: () => this.documents.dispatch(DocumentsPageActions.leavePage()),
  });

  protected readonly view = toSignal(this.documents.getListView(), { requireSync: true });

  protected refresh(): void {
    this.documents.dispatch(DocumentsPageActions.refreshPageData({ moduleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    this.documents.dispatch(DocumentsPageActions.submitSearch({ searchTerm }));
  }

  protected open({ id, link }: Document): void {
    this.documents.dispatch(DocumentsPageActions.selectDocument({ documentId: id, documentLink: link }));
  }
}

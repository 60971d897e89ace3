import { Component, input, output } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { SessionDocumentsItemComponent } from './session-documents-item.component';

@Component({
  selector: 'pv-session-documents-list',
  imports: [SessionDocumentsItemComponent],
  template: `
    @for (document of documents(); track document.id) {
      <pv-session-documents-item
        role="listitem"
        [document]="document"
        (documentClicked)="goToDocument.emit(document)"
      />
    }
  `,
  styles: `
    @use 'breakpoints';

    :host {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: var(--pv-space-3);

      @include breakpoints.below(sm) {
        grid-template-columns: minmax(0, 1fr);
      }
    }
  `,
  host: { role: 'list' },
})
export class SessionDocumentsListComponent {
  readonly documents = input.required<readonly Document[]>();
  readonly goToDocument = output<Document>();
}

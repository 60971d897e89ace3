import { Component, input, output } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { DocumentIconComponent } from '@shared/icon/document-icon.component';
import { ListRowComponent } from '@shared/list-row/list-row.component';

@Component({
  selector: 'pv-documents-list',
  imports: [DocumentIconComponent, ListRowComponent],
  template: `
    <ul class="pv-stack">
      @for (document of documents(); track document.id) {
        <li [class]="'pv-document-list-item-' + document.id" [attr.data-row]="document.id">
          <pv-list-row [name]="document.name" [leavesApp]="true" (pressed)="tapDocument.emit(document)">
            <pv-document-icon [document]="document" />
          </pv-list-row>
        </li>
      }
    </ul>
  `,
  styles: ':host { display: block; }',
})
export class DocumentsListComponent {
  readonly documents = input.required<readonly Document[]>();
  readonly tapDocument = output<Document>();
}

import { Component, input, output } from '@angular/core';
import type { Document } from '@core/models/document.model';
import { ListRowComponent } from '@shared/list-row/list-row.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '@shared/pipes/mimetype-icon.pipe';

@Component({
  selector: 'pv-documents-list',
  imports: [ImageDimensionsPipe, ListRowComponent, MimetypeIconPipe],
  template: `
    <ul class="pv-stack">
      @for (document of documents(); track document.id) {
        <li [class]="'pv-document-list-item-' + document.id">
          <pv-list-row [name]="document.name" [leavesApp]="true" (pressed)="tapDocument.emit(document)">
            <span class="pv-thumbnail">
              @if (document.icon_toggle === 'icon') {
                <span class="material-icons">{{ document.mimetype | mimetypeIcon }}</span>
              } @else if (document.icon_toggle === 'img' && document.thumbnail) {
                <img loading="lazy" [src]="document.thumbnail | imageDimensions: 56" [alt]="document.name" />
              }
            </span>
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

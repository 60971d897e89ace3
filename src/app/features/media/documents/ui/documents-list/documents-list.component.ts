import { Component, input, output } from '@angular/core';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '@shared/pipes/mimetype-icon.pipe';
import type { Document } from '../../data/document.model';

@Component({
  selector: 'pv-documents-list',
  imports: [ImageDimensionsPipe, MimetypeIconPipe],
  template: `
    <ul class="pv-stack">
      @for (document of documents(); track document.id) {
        <li class="pv-card" [class]="'pv-document-list-item-' + document.id">
          <span class="document__thumbnail">
            @if (document.icon_toggle === 'icon') {
              <span class="material-icons" aria-hidden="true">{{ document.mimetype | mimetypeIcon }}</span>
            } @else if (document.icon_toggle === 'img' && document.thumbnail) {
              <img loading="lazy" [src]="document.thumbnail | imageDimensions: 56" [alt]="document.name" />
            }
          </span>
          <h3>
            <button type="button" class="pv-stretched" (click)="tapDocument.emit(document)">{{ document.name }}</button>
          </h3>
          <span class="material-icons document__open" aria-hidden="true">open_in_new</span>
        </li>
      }
    </ul>
  `,
  styleUrl: './documents-list.component.scss',
})
export class DocumentsListComponent {
  readonly documents = input.required<readonly Document[]>();
  readonly tapDocument = output<Document>();
}

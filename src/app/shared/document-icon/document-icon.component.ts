import { Component, input, linkedSignal } from '@angular/core';
import type { Document } from '@core/models/document.model';
import { ImageDimensionsPipe } from '../pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '../pipes/mimetype-icon.pipe';

/** A document's thumbnail, else the glyph of its type, or what the page gives as content. The screen names the document. */
@Component({
  selector: 'pv-document-icon',
  imports: [ImageDimensionsPipe, MimetypeIconPipe],
  template: `
    @if (thumbnail(); as url) {
      <img loading="lazy" [src]="url | imageDimensions: 56" [alt]="document().name" (error)="thumbnail.set(null)" />
    } @else {
      <ng-content>
        <span class="material-icons">{{ document().mimetype | mimetypeIcon }}</span>
      </ng-content>
    }
  `,
  host: { class: 'pv-thumbnail', 'aria-hidden': 'true' },
})
export class DocumentIconComponent {
  readonly document = input.required<Document>();

  /** Cleared when it fails to load. */
  protected readonly thumbnail = linkedSignal(() => {
    const { icon_toggle, thumbnail } = this.document();
    return icon_toggle === 'img' ? thumbnail : null;
  });
}

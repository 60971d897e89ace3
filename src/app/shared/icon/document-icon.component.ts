import { Component, computed, input } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { ImageDimensionsPipe } from '../pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '../pipes/mimetype-icon.pipe';
import { UnlessBrokenPipe } from '../pipes/unless-broken.pipe';

/**
 * A document's thumbnail, else the glyph of its type, or what the page gives as content. The screen names the document.
 */
@Component({
  selector: 'pv-document-icon',
  imports: [ImageDimensionsPipe, MimetypeIconPipe, UnlessBrokenPipe],
  template: `
    @if (thumbnail() | imageDimensions: 56 | unlessBroken; as src) {
      <img loading="lazy" [src]="src" [alt]="document().name || ''" />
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

  protected readonly thumbnail = computed(() => {
    const { icon_toggle, thumbnail } = this.document();
    return icon_toggle === 'img' ? thumbnail : null;
  });
}

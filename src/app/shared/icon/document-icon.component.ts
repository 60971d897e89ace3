import { Component, computed, input } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { ImageDimensionsPipe } from '../pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '../pipes/mimetype-icon.pipe';
import { UnlessBrokenPipe } from '../pipes/unless-broken.pipe';

/**
 * Shows a document's thumbnail, or else the content between this component's tags, or else an icon for the file type.
 * Screen readers ignore this component, so show the document's name next to it.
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

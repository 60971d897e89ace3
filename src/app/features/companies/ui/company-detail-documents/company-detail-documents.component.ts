import { Component, input, output } from '@angular/core';
import type { Document } from '@core/models/document.model';
import { IconComponent } from '@shared/icon/icon.component';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { fileKindOf } from '@shared/pipes/mimetype-icon.pipe';

const CompanyDocumentIcon = { Text: 'document', Excel: 'excel', Image: 'image', PDF: 'pdf', Powerpoint: 'powerpoint' };

@Component({
  selector: 'pv-company-detail-documents',
  imports: [IconComponent, ImageDimensionsPipe],
  template: `
    <ul class="pv-stack">
      @for (document of documents(); track document.id) {
        <li class="row">
          @if (document.icon_toggle === 'img' && document.thumbnail) {
            <img alt="" loading="lazy" [src]="document.thumbnail | imageDimensions: 56" />
          } @else if (document.icon_toggle === 'icon') {
            <pv-svg-icon [name]="iconOf(document)" />
          }
          <button type="button" class="text pv-stretched" (click)="documentOpen.emit(document)">
            {{ document.name }}
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    @use '../company-row';

    img,
    pv-svg-icon {
      flex: none;
      inline-size: 56px;
      block-size: 56px;
      border-radius: var(--pv-radius-small);
      object-fit: cover;
    }

    pv-svg-icon {
      padding: var(--pv-space-3);
      background: var(--pv-subtle-background);
    }

    button {
      font-weight: var(--pv-weight-medium);

      &:hover {
        text-decoration: underline;
      }
    }
  `,
})
export class CompanyDetailDocumentsComponent {
  readonly documents = input.required<readonly Document[]>();
  readonly documentOpen = output<Document>();

  protected iconOf({ mimetype }: Document): string {
    return CompanyDocumentIcon[fileKindOf(mimetype) ?? 'Text'];
  }
}

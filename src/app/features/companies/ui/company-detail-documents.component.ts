import { Component, input, output } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { DocumentIconComponent } from '@shared/icon/document-icon.component';
import { IconComponent } from '@shared/icon/icon.component';
import { fileKindOf } from '@shared/pipes/mimetype-icon.pipe';

const CompanyDocumentIcon = { Text: 'document', Excel: 'excel', Image: 'image', PDF: 'pdf', Powerpoint: 'powerpoint' };

@Component({
  selector: 'pv-company-detail-documents',
  imports: [DocumentIconComponent, IconComponent],
  template: `
    <ul class="pv-stack">
      @for (document of documents(); track document.id) {
        <li class="row">
          <pv-document-icon [document]="document">
            <pv-svg-icon [name]="iconOf(document)" />
          </pv-document-icon>
          <button type="button" class="text pv-stretched" (click)="documentOpen.emit(document)">
            {{ document.name }}
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    @use './company-row';

    pv-document-icon {
      flex: none;
      background: var(--pv-subtle-background);
      color: inherit;
    }

    pv-svg-icon {
      inline-size: 100%;
      block-size: 100%;
      padding: var(--pv-space-3);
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

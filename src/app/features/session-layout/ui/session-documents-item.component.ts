import { Component, input, output } from '@angular/core';
import type { Document } from '@core/api/models/document.model';
import { DocumentIconComponent } from '@shared/icon/document-icon.component';

@Component({
  selector: 'pv-session-documents-item',
  imports: [DocumentIconComponent],
  template: `
    <button type="button" (click)="documentClicked.emit()">
      <pv-document-icon [document]="document()" />
      {{ document().name }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--pv-space-3);
      min-block-size: 60px;
      padding: var(--pv-space-2) var(--pv-space-3);
      border: 1px solid var(--pv-divider-color);
      border-radius: var(--pv-radius-medium);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);
      overflow-wrap: anywhere;

      &:hover {
        background: var(--pv-subtle-background);
      }
    }

    pv-document-icon {
      --pv-thumbnail-size: 40px;

      flex: none;
    }
  `,
})
export class SessionDocumentsItemComponent {
  readonly document = input.required<Document>();
  readonly documentClicked = output();
}

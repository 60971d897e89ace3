import { Component, input, output } from '@angular/core';
import type { Document } from '@core/models/document.model';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { MimetypeIconPipe } from '@shared/pipes/mimetype-icon.pipe';

@Component({
  selector: 'pv-session-documents-item',
  imports: [ImageDimensionsPipe, MimetypeIconPipe],
  template: `
    @let file = document();
    <button type="button" (click)="documentClicked.emit()">
      <span class="icon" aria-hidden="true">
        @if (file.icon_toggle === 'img' && file.thumbnail) {
          <img loading="lazy" [src]="file.thumbnail | imageDimensions: 56" [alt]="file.name" />
        } @else if (file.icon_toggle === 'icon') {
          <span class="material-icons">{{ file.mimetype | mimetypeIcon }}</span>
        }
      </span>
      {{ file.name }}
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

    .icon,
    img {
      inline-size: 40px;
      block-size: 40px;
      border-radius: var(--pv-radius-small);
      object-fit: cover;
    }

    .icon {
      display: grid;
      flex: none;
      place-items: center;
      background: var(--pv-selected-background);
      color: var(--pv-primary-color);
    }
  `,
})
export class SessionDocumentsItemComponent {
  readonly document = input.required<Document>();
  readonly documentClicked = output();
}

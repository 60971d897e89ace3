import { Component, inject, input } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-image-viewer',
  imports: [TranslatePipe],
  template: `
    <img [src]="imageUrl()" [alt]="'SHARED_PICTURE' | translate" />
    <button
      type="button"
      class="pv-icon-button"
      [attr.aria-label]="'SHARED_CLOSE' | translate"
      (click)="overlay.close()"
    >
      <span class="material-icons" aria-hidden="true">close</span>
    </button>
  `,
  styleUrl: './image-viewer.component.scss',
})
export class ImageViewerComponent {
  protected readonly overlay = inject(OverlayRef);

  readonly imageUrl = input.required<string>();
}

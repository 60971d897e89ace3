import { Component, inject, input, ViewEncapsulation } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageDimensionsPipe } from '../../pipes/image-dimensions.pipe';

@Component({
  selector: 'pv-lightbox-image-dialog',
  imports: [ImageDimensionsPipe, TranslatePipe],
  template: `
    <img class="lightbox__background pv-fill" alt="" [src]="src() | imageDimensions: 48" />
    <img class="lightbox__image" [alt]="alt()" [src]="src()" [style.background]="background()" />
    <button
      type="button"
      class="pv-icon-button lightbox__close"
      [attr.aria-label]="'LIGHTBOX_IMAGE_CLOSE' | translate"
      (click)="overlay.close()"
    >
      <span class="material-icons" aria-hidden="true">close</span>
    </button>
  `,
  styleUrl: './lightbox-image-dialog.component.scss',
  // The styles also size the modal around this component.
  encapsulation: ViewEncapsulation.None,
  host: { '(click)': '$event.target === $event.currentTarget && overlay.close()' },
})
export class LightboxImageDialogComponent {
  readonly overlay = inject<OverlayRef<void>>(OverlayRef);
  readonly src = input.required<string>();
  readonly alt = input('');
  readonly background = input<string>();
}

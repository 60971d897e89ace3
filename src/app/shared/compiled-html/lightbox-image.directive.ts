import { DestroyRef, Directive, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { PressableDirective } from '../directives/pressable.directive';
import { nearestBackgroundColors } from './fix-text-contrast';

/** Shows `image` large, or else the tapped picture without its size query. */
@Directive({
  selector: '[pvLightboxImage]',
  hostDirectives: [PressableDirective],
  host: { '[style.cursor]': '"zoom-in"', '(click)': 'open($event)' },
})
export class LightboxImageDirective {
  readonly image = input<string>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(OverlayService);

  protected open({ target, currentTarget }: Event): void {
    // A key press lands on the block itself, and means the picture inside it.
    const picture = target === currentTarget && target instanceof Element ? target.querySelector('img') : target;
    const src = this.image() || (picture instanceof HTMLImageElement && picture.src.split('?')[0]);
    if (!src) return;
    // A white logo has a dark colour behind it, its own or a box's, and would vanish on another.
    const [background] = picture instanceof Element ? nearestBackgroundColors(picture, '') : [];
    this.overlays
      .openModal({
        component: () =>
          import('./lightbox-image-dialog/lightbox-image-dialog.component').then((m) => m.LightboxImageDialogComponent),
        inputs: { src, background, alt: picture instanceof HTMLImageElement ? picture.alt : '' },
        label: 'LIGHTBOX_IMAGE_LABEL',
        cssClass: 'lightbox-image-dialog',
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();
  }
}

import { DestroyRef, Directive, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { PressableDirective } from '../directives/pressable.directive';
import { nearestBackgroundColors } from './fix-text-contrast';

/** On click, opens a lightbox with `image`, or else with the clicked image in full size. */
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
    // After a press of Enter or Space, the target of the `click` event is the host. The image is then inside the host.
    const clickedImage = target === currentTarget && target instanceof Element ? target.querySelector('img') : target;
    const src = this.image() || (clickedImage instanceof HTMLImageElement && clickedImage.src.split('?')[0]);
    if (!src) return;
    // Passes on the colour behind the image. Without this colour, a white logo would be invisible in the lightbox.
    const [background] = clickedImage instanceof Element ? nearestBackgroundColors(clickedImage, '') : [];
    this.overlays
      .openModal({
        component: () =>
          import('./lightbox-image-dialog/lightbox-image-dialog.component').then((m) => m.LightboxImageDialogComponent),
        inputs: { src, background, alt: clickedImage instanceof HTMLImageElement ? clickedImage.alt : '' },
        label: 'LIGHTBOX_IMAGE_LABEL',
        cssClass: 'lightbox-image-dialog',
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();
  }
}

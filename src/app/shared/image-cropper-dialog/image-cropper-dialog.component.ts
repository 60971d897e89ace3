import { afterEveryRender, Component, ElementRef, inject, input, signal } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageCropperComponent, type CropperPosition } from 'ngx-image-cropper';
import { ModalComponent } from '../modal/modal.component';

/** Closes with the cropped image as a JPEG, or with `undefined` if the user cancels. */
@Component({
  selector: 'pv-image-cropper-dialog',
  imports: [ImageCropperComponent, IonButton, ModalComponent, TranslatePipe],
  templateUrl: './image-cropper-dialog.component.html',
  styleUrl: './image-cropper-dialog.component.scss',
})
export class ImageCropperDialogComponent {
  readonly overlay = inject<OverlayRef<Blob>>(OverlayRef);

  readonly file = input.required<File>();
  readonly aspectRatio = input(1);
  readonly resizeToWidth = input(0);
  readonly roundCropper = input(false);

  protected readonly isCropperReady = signal(false);
  protected readonly hasFailed = signal(false);

  constructor() {
    const host = inject<ElementRef<Element>>(ElementRef).nativeElement;
    // Adds a role to the cropper's frame. Without a role, screen readers would ignore the frame's label.
    afterEveryRender(() => host.querySelector('.ngx-ic-cropper:not([role])')?.setAttribute('role', 'application'));
  }

  /** The selected area, in fractions of the image. Unlike pixels, fractions stay valid when the phone is rotated. */
  private area = { x: 0, y: 0, width: 1, height: 1 };

  protected onCropperChange({ x1, y1, x2, y2 }: CropperPosition, cropper: ImageCropperComponent): void {
    const { offsetWidth, offsetHeight } = cropper.sourceImage.nativeElement;
    this.area = {
      x: x1 / offsetWidth,
      y: y1 / offsetHeight,
      width: (x2 - x1) / offsetWidth,
      height: (y2 - y1) / offsetHeight,
    };
  }

  /**
   * Crops the image on a new canvas. The cropper's own canvas is as large as the photo, a size that phones may reject.
   * It also leaves gaps in a small image.
   */
  protected async onUpload(cropper: ImageCropperComponent): Promise<void> {
    const picture = cropper.sourceImage.nativeElement as unknown as HTMLImageElement;
    const { naturalWidth, naturalHeight } = picture;
    const { x, y, width, height } = this.area;
    const canvas = new OffscreenCanvas(this.resizeToWidth(), this.resizeToWidth() / this.aspectRatio());
    const context = canvas.getContext('2d');
    if (!context) {
      this.hasFailed.set(true);
      return;
    }
    context.fillStyle = 'white';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.imageSmoothingQuality = 'high';
    const source = [x * naturalWidth, y * naturalHeight, width * naturalWidth, height * naturalHeight] as const;
    context.drawImage(picture, ...source, 0, 0, canvas.width, canvas.height);
    this.overlay.close(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 }));
  }
}

import { afterEveryRender, Component, ElementRef, inject, input, signal } from '@angular/core';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageCropperComponent } from 'ngx-image-cropper';
import { ModalComponent } from '../modal/modal.component';

/** Closes with the cropped image as JPEG, or with nothing when it is cancelled. */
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

  protected readonly ready = signal(false);
  protected readonly failed = signal(false);

  constructor() {
    const host = inject<ElementRef<Element>>(ElementRef).nativeElement;
    // The cropper labels its frame but gives it no role, without which the label is not read out.
    afterEveryRender(() => host.querySelector('.ngx-ic-cropper:not([role])')?.setAttribute('role', 'application'));
  }

  protected async onUpload(cropper: ImageCropperComponent): Promise<void> {
    const image = (await cropper.crop('blob'))?.blob;
    if (image) this.overlay.close(image);
    else this.failed.set(true);
  }
}

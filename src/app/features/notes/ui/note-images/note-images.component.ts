import { Component, inject, input, output } from '@angular/core';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageViewerService } from '@shared/image-viewer/image-viewer.service';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { UploadImageComponent } from '@shared/upload-image/upload-image.component';

@Component({
  selector: 'pv-note-images',
  imports: [IonButton, LoadingSpinnerComponent, TranslatePipe, UnlessBrokenPipe, UploadImageComponent],
  templateUrl: './note-images.component.html',
  styleUrl: './note-images.component.scss',
})
export class NoteImagesComponent {
  private readonly toastService = inject(ToastService);
  protected readonly viewer = inject(ImageViewerService);

  readonly appName = input.required<string>();
  readonly imageUrls = input.required<readonly string[]>();
  readonly uploadingImage = input.required<boolean>();

  readonly imageUploadStart = output();
  readonly imageUploadFail = output();
  readonly imageUploadSuccess = output<string>();
  readonly deleteImage = output<string>();

  /** `error` is undefined if the user has cancelled the upload. */
  protected onUploadError(error: unknown): void {
    if (error) this.toastService.errorUnlessShown(error);
    this.imageUploadFail.emit();
  }
}

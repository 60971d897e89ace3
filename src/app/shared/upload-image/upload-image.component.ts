import {
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { hasStatus } from '@core/api/http/http-status';
import { MediaMenuService } from '@core/data/upload/media-menu.service';
import { LARGEST_PHOTO_BYTES, shrinkPhoto } from '@core/data/upload/shrink-photo';
import { UploadService } from '@core/data/upload/upload.service';
import { DeviceService } from '@core/device/native/device.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import {
  catchError,
  defer,
  EMPTY,
  filter,
  finalize,
  from,
  map,
  merge,
  of,
  Subject,
  switchMap,
  take,
  throwError,
  type Observable,
} from 'rxjs';

const BYTES_PER_MEGABYTE = 1024 * 1024;

/** Turns its content into a button with which the user selects and uploads an image. The content labels the button. */
@Component({
  selector: 'pv-upload-image',
  template: `
    <button type="button" [disabled]="disabled()" (click)="choose()"><ng-content /></button>
    <input
      #field
      hidden
      type="file"
      accept="image/gif,image/jpeg,image/png,image/tiff,image/webp,image/bmp"
      (change)="onFileChosen(field)"
    />
  `,
  styles: `
    :host {
      display: grid;
    }

    button {
      min-inline-size: 0;
      border-radius: inherit;
    }
  `,
})
export class UploadImageComponent {
  readonly appUrl = input.required<string>();
  readonly disabled = input(false);
  /** Each emission opens the file selection, even while the button is disabled. */
  readonly trigger = input<Observable<unknown>>();
  /**
   * Shows a dialog to crop the image, but only in a browser. The native iOS app always offers the phone's own editor
   * instead.
   */
  readonly showCropper = input(false);
  readonly cropWidth = input(1200);
  readonly maxFileSizeMegaBytes = input<number>();

  /** Emitted when the user has selected a file. Always followed by `imageUrl` or `uploadError`. */
  readonly startUpload = output();
  readonly imageUrl = output<string>();
  /** `undefined` if the upload was cancelled, or if a dialog has said that the file is too large. */
  readonly uploadError = output<unknown>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly device = inject(DeviceService);
  private readonly dialogs = inject(DialogService);
  private readonly mediaMenu = inject(MediaMenuService);
  private readonly overlays = inject(OverlayService);
  private readonly uploads = inject(UploadService);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly cancelled$ = new Subject<null>();
  private readonly pendingUploads = signal(0);

  readonly isUploading = computed(() => this.pendingUploads() > 0);

  constructor() {
    toObservable(this.trigger)
      .pipe(
        switchMap((trigger) => trigger ?? EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.choose());
  }

  /** Cancels all pending uploads. */
  cancel(): void {
    this.cancelled$.next(null);
  }

  protected choose(): void {
    if (!this.device.isNative()) {
      this.field().nativeElement.click();
      return;
    }
    const options = { allowEditing: this.device.isIos(), width: this.cropWidth(), height: this.cropWidth() };
    this.uploadSelected(defer(() => this.mediaMenu.openMediaMenu(options)));
  }

  protected onFileChosen(field: HTMLInputElement): void {
    const file = field.files?.[0];
    // Clears the field: otherwise, selecting the same file again would trigger no `change` event.
    field.value = '';
    if (file) this.uploadSelected(this.showCropper() ? this.crop(file) : of(file));
  }

  private crop(file: File): Observable<File | null> {
    return this.overlays
      .openModal({
        component: () =>
          import('../image-cropper-dialog/image-cropper-dialog.component').then((m) => m.ImageCropperDialogComponent),
        inputs: { file, aspectRatio: 1, resizeToWidth: this.cropWidth(), roundCropper: true },
        label: 'IMAGE_UPLOAD',
      })
      .pipe(map((cropped) => (cropped ? new File([cropped], file.name) : null)));
  }

  private uploadSelected(file$: Observable<File | null>): void {
    this.pendingUploads.update((count) => count + 1);
    file$
      .pipe(
        filter(Boolean),
        switchMap((file) => {
          // Emits before subscribing to `cancelled$`. A listener may call `cancel()` to stop earlier uploads, and this
          // must not cancel the new upload.
          this.startUpload.emit();
          return merge(this.upload(file), this.cancelled$);
        }),
        take(1),
        finalize(() => this.pendingUploads.update((count) => count - 1)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: (url) => (url ? this.imageUrl.emit(url) : this.uploadError.emit(undefined)),
        error: (error: unknown) => this.uploadError.emit(error),
      });
  }

  private upload(file: File): Observable<string | null> {
    const limit = this.maxFileSizeMegaBytes();
    if (limit && file.size > limit * BYTES_PER_MEGABYTE) return this.rejectAsTooLarge(limit);
    return from(limit ? [file] : shrinkIfLarge(file)).pipe(
      switchMap((photo) =>
        this.uploads.image(this.appUrl(), photo).pipe(
          catchError((error: unknown) => {
            // A file that can't be compressed, such as an animation, may exceed the storage's own size limit.
            const isTooLarge = photo.size > LARGEST_PHOTO_BYTES && hasStatus(error, 400);
            return isTooLarge
              ? this.rejectAsTooLarge(LARGEST_PHOTO_BYTES / BYTES_PER_MEGABYTE)
              : throwError(() => error);
          }),
        ),
      ),
    );
  }

  private rejectAsTooLarge(megabytes: number): Observable<null> {
    this.dialogs
      .showError({ message: 'IMAGE_UPLOAD_MAX_SIZE', translateParams: { maxSize: `${megabytes}MB` } })
      .subscribe();
    return of(null);
  }
}

/** Shrinks a large photo to 3000 px, which keeps small print legible, and to 1200 px only if it is still too large. */
async function shrinkIfLarge(photo: File): Promise<File> {
  let smallerPhoto = photo;
  for (const side of [3000, 1200])
    if (smallerPhoto.size > LARGEST_PHOTO_BYTES) smallerPhoto = await shrinkPhoto(photo, side, side);
  return smallerPhoto;
}

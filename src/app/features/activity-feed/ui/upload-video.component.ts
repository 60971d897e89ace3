import {
  Component,
  DestroyRef,
  inject,
  input,
  output,
  viewChild,
  type ElementRef,
  type OnDestroy,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { MediaService } from '@core/data/upload/media.service';
import type { ChunkedUpload } from '@core/data/upload/upload.model';
import { UploadService } from '@core/data/upload/upload.service';
import { DeviceService } from '@core/device/native/device.service';
import { EMPTY, Subscription, switchMap, type Observable } from 'rxjs';

/** A button around the projected content. Lets the user select a video, and uploads it in chunks. */
@Component({
  selector: 'pv-upload-video',
  template: `
    <button type="button" [disabled]="disabled()" (click)="handleClick()"><ng-content /></button>
    <input #videoInput hidden type="file" accept="video/*" (change)="handleWebFileSelection(videoInput)" />
  `,
  styles: ':host { display: grid; } button { padding: 0; border-radius: inherit; }',
})
export class UploadVideoComponent implements OnDestroy {
  readonly appUrl = input.required<string>();
  readonly disabled = input(false);
  /** Each emission opens the file picker, even while the button is disabled. */
  readonly trigger = input<Observable<unknown>>();

  /** A `blob:` URL for the preview, valid until another video is selected. */
  readonly videoSelected = output<string>();
  /** From 0 to 100. */
  readonly uploadProgress = output<number>();
  readonly uploadCompleted = output<number>();
  readonly uploadCancelled = output();
  readonly uploadError = output<unknown>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly device = inject(DeviceService);
  private readonly media = inject(MediaService);
  private readonly uploads = inject(UploadService);
  private readonly videoInput = viewChild.required<ElementRef<HTMLInputElement>>('videoInput');

  private uploadSubscription = Subscription.EMPTY;
  private uploadInstance?: ChunkedUpload;
  private previewUrl = '';

  constructor() {
    toObservable(this.trigger)
      .pipe(
        switchMap((trigger) => trigger ?? EMPTY),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.handleClick());
  }

  // Not in `DestroyRef.onDestroy`, because the parent component would no longer get `uploadCancelled`.
  ngOnDestroy(): void {
    this.abortUpload();
    URL.revokeObjectURL(this.previewUrl);
  }

  /**
   * Cancels the upload, even before its first chunk is sent. After `uploadCancelled`, the upload emits nothing else.
   */
  cancel(): void {
    this.abortUpload();
    this.clearVideoInput();
  }

  private abortUpload(): void {
    if (this.uploadSubscription.closed) return;
    this.uploadSubscription.unsubscribe();
    this.uploadInstance?.abort();
    this.uploadCancelled.emit();
  }

  protected handleClick(): void {
    if (!this.device.isNative()) {
      this.videoInput().nativeElement.click();
      return;
    }
    this.media
      .getNativeVideoFromGallery()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (video) => this.uploadVideo(video),
        error: (error: unknown) => this.uploadError.emit(error),
      });
  }

  /** Doesn't clear the field, so that `UnsavedInputService` counts the video as unsaved until the post is sent. */
  protected handleWebFileSelection(field: HTMLInputElement): void {
    const video = field.files?.[0];
    if (video) this.uploadVideo(video);
  }

  private uploadVideo(video: File): void {
    this.abortUpload();
    URL.revokeObjectURL(this.previewUrl);
    this.previewUrl = URL.createObjectURL(video);
    this.videoSelected.emit(this.previewUrl);

    this.uploadInstance = undefined;
    this.uploadSubscription = this.uploads.video(this.appUrl(), video).subscribe({
      next: (event) => {
        if (event.name === 'start') this.uploadInstance = event.instance;
        else if (event.name === 'progress') this.uploadProgress.emit(event.progress);
        else this.uploadCompleted.emit(event.id);
      },
      error: (error: unknown) => {
        this.clearVideoInput();
        this.uploadError.emit(error);
      },
    });
  }

  /** Without this, the browser fires no `change` event if the user selects the same video again. */
  private clearVideoInput(): void {
    this.videoInput().nativeElement.value = '';
  }
}

import { Component, ElementRef, inject, input, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { startWith, Subject, switchMap } from 'rxjs';
import { LoadingSpinnerComponent } from '../loading-spinner/loading-spinner.component';
import { UnlessBrokenPipe } from '../pipes/unless-broken.pipe';
import { UploadImageComponent } from '../upload-image/upload-image.component';

/** A form field that holds the URL of one image, or "". */
@Component({
  selector: 'pv-image-upload-picker',
  imports: [IonButton, LoadingSpinnerComponent, TranslatePipe, UnlessBrokenPipe, UploadImageComponent],
  templateUrl: './image-upload-picker.component.html',
  styleUrl: './image-upload-picker.component.scss',
})
export class ImageUploadPickerComponent {
  readonly control = input.required<AbstractControl<string | null>>();
  readonly appName = input.required<string>();
  /** The kind of image, already translated, for "Upload a {{label}}". */
  readonly label = input.required<string>();
  readonly showCropper = input(false);
  readonly cropWidth = input(1200);
  readonly isCircular = input(false);
  readonly maxFileSizeMegaBytes = input<number>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly state = signal<'idle' | 'uploading' | 'failed'>('idle');
  protected readonly replaceClicks$ = new Subject<void>();
  protected readonly url = toSignal(
    toObservable(this.control).pipe(switchMap((control) => control.valueChanges.pipe(startWith(control.value)))),
  );

  focus(): void {
    this.host.querySelector('button')?.focus();
  }

  /**
   * Keeps the previous image. `error` is undefined if the user has cancelled the upload, or if a dialog has already
   * shown the reason.
   */
  protected onUploadError(error: unknown): void {
    this.state.set(error ? 'failed' : 'idle');
  }

  protected setUrl(url: string): void {
    this.state.set('idle');
    this.control().markAsDirty();
    this.control().setValue(url);
  }
}

import { effect, signal, untracked, type Signal } from '@angular/core';
import type { ImageUploadPickerComponent } from './image-upload-picker.component';

/**
 * For the Save button of a form with images. The returned `save` waits for pending uploads. If one of them fails, the
 * form isn't saved, and the failed image gets the focus. Needs an injection context.
 */
export function saveAfterUploads(pickers: Signal<readonly ImageUploadPickerComponent[]>, save: () => void) {
  const isWaiting = signal(false);
  const isUploading = () => pickers().some((picker) => picker.state() === 'uploading');

  effect(() => {
    if (!isWaiting() || isUploading()) return;
    isWaiting.set(false);
    untracked(() => {
      const failed = pickers().find((picker) => picker.state() === 'failed');
      if (failed) failed.focus();
      else save();
    });
  });
  return { isUploading, isWaiting: isWaiting.asReadonly(), save: () => (isUploading() ? isWaiting.set(true) : save()) };
}

import { inject, Service } from '@angular/core';
import type { PickedFile } from '@capawesome/capacitor-file-picker';
import { defer, filter, map, type Observable } from 'rxjs';
import { NativeBridgeService } from '../native/native-bridge.service';

export interface NativeImageOptions {
  allowEditing?: boolean;
  width?: number;
  height?: number;
}

/** Photos and videos from the device's camera and library, as files. Native builds only. */
@Service()
export class MediaService {
  private readonly bridge = inject(NativeBridgeService);

  /** Fails when the user backs out of the camera or the library. */
  getNativeImage(source: 'camera' | 'library', { allowEditing, width, height }: NativeImageOptions): Observable<File> {
    return defer(async () => {
      const { Camera } = await this.bridge.camera;
      const options = {
        editable: allowEditing ? ('in-app' as const) : ('no' as const),
        correctOrientation: true,
        includeMetadata: true,
        quality: 60,
        targetWidth: width,
        targetHeight: height,
      };
      const photo =
        source === 'camera' ? await Camera.takePhoto(options) : (await Camera.chooseFromGallery(options)).results[0];
      if (!photo?.webPath) throw new Error('No photo was chosen.');
      return readPhoto(photo.webPath, photo.metadata?.format ?? 'jpeg');
    });
  }

  /** Ends without a value when nothing was picked. */
  getNativeVideoFromGallery(): Observable<File> {
    return defer(async () => {
      const { FilePicker } = await this.bridge.filePicker;
      return (await FilePicker.pickVideos({ limit: 1, readData: true })).files[0];
    }).pipe(filter(Boolean), map(decodeVideo));
  }
}

async function readPhoto(address: string, format: string): Promise<File> {
  const content = await (await fetch(address)).blob();
  return new File([content], `native-upload-${Date.now()}.${format}`, { type: `image/${format}` });
}

function decodeVideo({ data = '', name, mimeType }: PickedFile): File {
  const text = atob(data);
  const bytes = new Uint8Array(text.length);
  for (let index = 0; index < text.length; index++) bytes[index] = text.charCodeAt(index);
  return new File([bytes], name, { type: mimeType });
}

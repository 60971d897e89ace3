import { inject, Service } from '@angular/core';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { unlessCancelled } from '@core/device/native/unless-cancelled';
import { defer, filter, type Observable } from 'rxjs';
import { LARGEST_PHOTO_BYTES, shrinkPhoto } from './shrink-photo';

export interface NativeImageOptions {
  allowEditing?: boolean;
  width?: number;
  height?: number;
}

/**
 * Photos and videos from the device's camera and library, as files. Without a value, the user has chosen nothing.
 * Native builds only.
 */
@Service()
export class MediaService {
  private readonly bridge = inject(NativeBridgeService);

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
      const choice = source === 'camera' ? Camera.takePhoto(options) : chooseOne(Camera.chooseFromGallery(options));
      const photo = await unlessCancelled(choice);
      if (!photo) return undefined;
      const format = photo.metadata?.format ?? 'jpeg';
      const file = await readFile(photo.webPath, `native-upload-${Date.now()}.${format}`, `image/${format}`);
      // Android gives the photo as the camera has made it, whatever size and quality it is asked for.
      return file.size > LARGEST_PHOTO_BYTES ? shrinkPhoto(file, width, height) : file;
    }).pipe(filter(Boolean));
  }

  getNativeVideoFromGallery(): Observable<File> {
    return defer(async () => {
      const { FilePicker } = await this.bridge.filePicker;
      const video = (await unlessCancelled(FilePicker.pickVideos({ limit: 1 })))?.files[0];
      return video && readFile(video.webPath, video.name, video.mimeType);
    }).pipe(filter(Boolean));
  }
}

async function chooseOne<Choice>(chosen: Promise<{ results: Choice[] }>): Promise<Choice | undefined> {
  return (await chosen).results[0];
}

/** The file stays on the device until it is sent. Handed over by the plugin, a long video would not fit into memory. */
async function readFile(address: string | undefined, name: string, type: string): Promise<File> {
  if (!address) throw new Error(`The device gives no address for ${name}.`);
  const content = await (await fetch(address)).blob();
  // Android answers with nothing for a file that it cannot read, as one in a cloud may be.
  if (content.size === 0) throw new Error(`The device gives no content for ${name}.`);
  return new File([content], name, { type });
}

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
 * Emits photos and videos from the device's camera and library as files, or nothing if the user cancels. Native builds
 * only.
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
      // Shrinks a large photo here, because Android ignores the requested size and quality.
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

/**
 * Fetches the file by its URL, so that the browser can keep it on disk until it is sent. If the plugin returned the
 * content itself, a long video wouldn't fit into memory.
 */
async function readFile(url: string | undefined, name: string, type: string): Promise<File> {
  if (!url) throw new Error(`The device returned no URL for ${name}.`);
  const content = await (await fetch(url)).blob();
  // Android returns no content for a file that it can't read, such as a file in the cloud.
  if (content.size === 0) throw new Error(`The device returned no content for ${name}.`);
  return new File([content], name, { type });
}

import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { randomUuid } from '@core/util/text/random-uuid';
import { defer, forkJoin, map, Observable, switchMap } from 'rxjs';
import { AwsService } from './aws.service';
import type { CreatedVideo, RegisteredImage, UploadUrlResponse, VideoUploadEvent } from './upload.model';
import type { VideoUpload } from './video-upload';

/** Uploads files directly to the storage or the video service. The API only prepares and registers the uploads. */
@Service()
export class UploadService {
  private readonly api = inject(ApiClient);
  private readonly aws = inject(AwsService);
  private readonly http = inject(HttpClient);

  /** Emits the image's permanent URL. */
  image(appName: string, file: File): Observable<string> {
    const key = storageKey(appName, file);
    return this.aws.getUploadUrl(appName, key).pipe(
      switchMap((form) => this.storeFile(form, file).pipe(map(() => `${form.url}temp/${key}`))),
      switchMap((url) => this.getFromTempUrl(appName, url)),
      map((image) => image.app_image.image_url),
    );
  }

  /** Unsubscribing doesn't stop the upload. To stop it, call `abort()` on the `instance` in the "start" event. */
  video(appName: string, file: File): Observable<VideoUploadEvent> {
    return forkJoin([
      this.api.post<CreatedVideo>(appName, apiPath`/videos/`, { title: file.name }),
      defer(() => import('./video-upload')),
    ]).pipe(switchMap(([{ id, upload_url }, { VideoUpload }]) => uploadEvents(new VideoUpload(upload_url, file), id)));
  }

  getFromTempUrl(appName: string, url: string): Observable<RegisteredImage> {
    return this.api.post(appName, apiPath`/images/from-temp-url/`, { app: appName, url, name: 'unused' });
  }

  private storeFile({ url, fields }: UploadUrlResponse, file: File): Observable<string> {
    const form = new FormData();
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
    // The file must be the last field, because the storage ignores every field after it.
    form.append('file', file);
    return this.http.post(url, form, { responseType: 'text' });
  }
}

/**
 * Returns a unique name, because all uploads of an event share a folder, and many phones name each photo `image.jpg`.
 */
function storageKey(appName: string, { name, type }: File): string {
  const ownName = name || `${appName}-${Date.now()}.${type.slice(type.lastIndexOf('/') + 1)}`;
  return `${randomUuid()}-${encodeURIComponent(ownName)}`;
}

function uploadEvents(upload: VideoUpload, id: number): Observable<VideoUploadEvent> {
  return new Observable((subscriber) => {
    upload.on('progress', ({ detail }: CustomEvent<number>) => subscriber.next({ name: 'progress', progress: detail }));
    upload.on('error', ({ detail }: CustomEvent<{ message: string }>) => subscriber.error(new Error(detail.message)));
    upload.on('success', () => {
      subscriber.next({ name: 'success', id });
      subscriber.complete();
    });
    subscriber.next({ name: 'start', instance: upload });
  });
}

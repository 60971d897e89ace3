import { HttpErrorResponse } from '@angular/common/http';
import { Service } from '@angular/core';
import { isTransientError } from '@core/api/http/http-status';
import { injectText } from '@core/app/i18n/text';
import { catchError, defer, of, switchMap, throwError, type Observable } from 'rxjs';
import { applyDimensions } from './image-dimensions';

export const ImageOrientation = { Portrait: 0, Landscape: 1, Square: 2 } as const;
export type ImageOrientation = (typeof ImageOrientation)[keyof typeof ImageOrientation];

export interface ImageSize {
  width: number;
  height: number;
}

export interface ImageDetail extends ImageSize {
  orientation: ImageOrientation;
  source: string;
}

@Service()
export class ImageService {
  private readonly text = injectText();

  readonly applyDimensions = applyDimensions;

  async getImageDetail(url: string): Promise<ImageDetail> {
    const size = await this.getImageDimension(url);
    return { ...size, orientation: this.calculateImageOrientation(size), source: url };
  }

  getImageDimension(url: string): Promise<ImageSize> {
    return new Promise((resolve, reject) => {
      const image = new Image();
      image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight });
      image.onerror = () => reject(new Error(this.text('IMAGE_SERVICE_FAILED_TO_LOAD')));
      image.src = url;
    });
  }

  /**
   * Emits `undefined` if the image doesn't exist. Fails after a network or server error, so use it in a read that is
   * retried.
   */
  findSize(url: string): Observable<ImageSize | undefined> {
    const size$ = defer(() => this.getImageDimension(url));
    // The browser doesn't say why an image failed to load, so request it once more to get the status.
    const response$ = defer(() => fetch(url, { mode: 'no-cors', cache: 'reload' }));
    const sizeAfter = ({ type, ok, status }: Response) => {
      const error = new HttpErrorResponse({ url, status });
      // A response from another host is opaque: its status is hidden from scripts, so it never counts as failed.
      const hasFailed = type !== 'opaque' && !ok && isTransientError(error);
      return hasFailed ? throwError(() => error) : size$.pipe(catchError(() => of(undefined)));
    };
    return size$.pipe(catchError(() => response$.pipe(switchMap(sizeAfter))));
  }

  calculateImageOrientation({ width, height }: ImageSize): ImageOrientation {
    if (width === height) return ImageOrientation.Square;
    return height > width ? ImageOrientation.Portrait : ImageOrientation.Landscape;
  }
}

import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, defer, from, of, switchMap, throwError, type Observable } from 'rxjs';
import { hasGotNoAnswer } from '../http/http-status';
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
  private readonly translate = inject(TranslateService);

  readonly applyDimensions = applyDimensions;

  async getImageDetail(url: string): Promise<ImageDetail> {
    const size = await this.getImageDimension(url);
    return { ...size, orientation: this.calculateImageOrientation(size), source: url };
  }

  getImageDimension(url: string): Promise<ImageSize> {
    return new Promise((resolve, reject) => {
      const image = new Image();
      image.onload = () => resolve({ width: image.naturalWidth, height: image.naturalHeight });
      image.onerror = () => reject(new Error(String(this.translate.instant('IMAGE_SERVICE_FAILED_TO_LOAD'))));
      image.src = url;
    });
  }

  /**
   * Gives no size for a picture that does not exist, and fails for one that was lost on its way. So use this in a read
   * that is made again if it fails.
   */
  findSize(url: string): Observable<ImageSize | undefined> {
    const size$ = defer(() => this.getImageDimension(url));
    return size$.pipe(
      catchError(() =>
        from(this.findLostAnswer(url)).pipe(
          switchMap((lostAnswer) =>
            lostAnswer ? throwError(() => lostAnswer) : size$.pipe(catchError(() => of(undefined))),
          ),
        ),
      ),
    );
  }

  calculateImageOrientation({ width, height }: ImageSize): ImageOrientation {
    if (width === height) return ImageOrientation.Square;
    return height > width ? ImageOrientation.Portrait : ImageOrientation.Landscape;
  }

  /** Asks for the picture once more to learn why it has failed to load, since the browser does not say. */
  private async findLostAnswer(url: string): Promise<HttpErrorResponse | undefined> {
    try {
      // Of another host's answer, a script learns only that there is one.
      const { type, ok, status } = await fetch(url, { mode: 'no-cors', cache: 'reload' });
      const error = new HttpErrorResponse({ url, status });
      return type !== 'opaque' && !ok && hasGotNoAnswer(error) ? error : undefined;
    } catch (error) {
      return new HttpErrorResponse({ url, error });
    }
  }
}

import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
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
   * For a picture that has failed to load, as the browser does not say why: the error of an answer that was lost, or nothing
   * if the server has answered.
   */
  async findLostAnswer(url: string): Promise<HttpErrorResponse | undefined> {
    try {
      // Of another host's answer nothing can be read but that there is one.
      const { type, status } = await fetch(url, { mode: 'no-cors', cache: 'reload' });
      const error = new HttpErrorResponse({ url, status });
      return type !== 'opaque' && status !== 200 && hasGotNoAnswer(error) ? error : undefined;
    } catch (error) {
      return new HttpErrorResponse({ url, error });
    }
  }

  calculateImageOrientation({ width, height }: ImageSize): ImageOrientation {
    if (width === height) return ImageOrientation.Square;
    return height > width ? ImageOrientation.Portrait : ImageOrientation.Landscape;
  }
}

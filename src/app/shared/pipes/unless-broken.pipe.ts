import { inject, Pipe, type PipeTransform } from '@angular/core';
import { BrokenImagesService } from '@core/content/images/broken-images.service';

/**
 * Returns an image's URL, or "" if the image has failed to load, so that templates treat it like a missing image. Use
 * this pipe last, because it needs the exact URL that the browser requests.
 */
@Pipe({ name: 'unlessBroken', pure: false })
export class UnlessBrokenPipe implements PipeTransform {
  private readonly brokenImages = inject(BrokenImagesService);

  transform(url: string | null | undefined): string {
    return url && !this.brokenImages.has(url) ? url : '';
  }
}

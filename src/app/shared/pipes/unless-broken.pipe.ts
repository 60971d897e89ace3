import { inject, Pipe, type PipeTransform } from '@angular/core';
import { BrokenImagesService } from '@core/content/images/broken-images.service';

/**
 * The address of a picture, or nothing once it has failed to load. An `@if` around the picture then shows the same as
 * for a record without one. Put this pipe last, since it needs the very address that the browser asks for.
 */
@Pipe({ name: 'unlessBroken', pure: false })
export class UnlessBrokenPipe implements PipeTransform {
  private readonly brokenImages = inject(BrokenImagesService);

  transform(url: string | null | undefined): string {
    return url && !this.brokenImages.has(url) ? url : '';
  }
}

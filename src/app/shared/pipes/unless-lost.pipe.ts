import { inject, Pipe, type PipeTransform } from '@angular/core';
import { LostPicturesService } from '@core/images/lost-pictures.service';

/**
 * The address of a picture, or nothing once it has failed to load. An `@if` around the picture then shows the same as
 * for a record without one. Put this pipe last, since it needs the very address that the browser asks for.
 */
@Pipe({ name: 'unlessLost', pure: false })
export class UnlessLostPipe implements PipeTransform {
  private readonly lostPictures = inject(LostPicturesService);

  transform(url: string | null | undefined): string {
    return url && !this.lostPictures.has(url) ? url : '';
  }
}

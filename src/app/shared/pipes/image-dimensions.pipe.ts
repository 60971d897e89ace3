import { Pipe, type PipeTransform } from '@angular/core';
import { sizedImageUrl } from '@core/content/images/image-dimensions';

@Pipe({ name: 'imageDimensions' })
export class ImageDimensionsPipe implements PipeTransform {
  readonly transform = sizedImageUrl;
}

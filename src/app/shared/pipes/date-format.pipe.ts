import { Pipe, type PipeTransform } from '@angular/core';
import { formatDate } from '@core/util/time/format-date';

@Pipe({ name: 'dateFormat' })
export class DateFormatPipe implements PipeTransform {
  readonly transform = formatDate;
}

import { Pipe, type PipeTransform } from '@angular/core';
import { formatDate } from '@core/time/format-date';

@Pipe({ name: 'dateFormat' })
export class DateFormatPipe implements PipeTransform {
  readonly transform = formatDate;
}

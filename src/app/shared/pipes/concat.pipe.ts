import { Pipe, type PipeTransform } from '@angular/core';

@Pipe({ name: 'concat' })
export class ConcatPipe implements PipeTransform {
  transform<Value>(value: Value, separator = ' '): Value | string {
    return Array.isArray(value) ? value.join(separator) : value;
  }
}

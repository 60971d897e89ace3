import { Pipe, type PipeTransform } from '@angular/core';

/**
 * Splits a translated string into the parts before and after a value, so that the value can be a link or have its own
 * style.
 */
@Pipe({ name: 'splitAround' })
export class SplitAroundPipe implements PipeTransform {
  transform(text: string, value: string | number): { before: string; after: string } {
    const [before = '', ...rest] = text.split(String(value));
    return { before, after: rest.join(String(value)) };
  }
}

import { Pipe, type PipeTransform } from '@angular/core';

/** What stands before and after a value in a translated text, for a value that is a link or larger than its text. */
@Pipe({ name: 'splitAround' })
export class SplitAroundPipe implements PipeTransform {
  transform(text: string, value: string | number): { before: string; after: string } {
    const [before = '', ...rest] = text.split(String(value));
    return { before, after: rest.join(String(value)) };
  }
}

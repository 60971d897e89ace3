import { Pipe, type PipeTransform } from '@angular/core';

const DEFAULT_LIMIT = 100;

@Pipe({ name: 'ellipsis' })
export class EllipsisPipe implements PipeTransform {
  transform(text: string | null | undefined, limit: number | null = DEFAULT_LIMIT): string {
    if (!text) return '';
    if (!limit) {
      console.warn('No limit set for ellipsis pipe. Defaulting to 100.');
      return this.transform(text);
    }
    return text.length > limit ? `${text.slice(0, limit)}...` : text;
  }
}

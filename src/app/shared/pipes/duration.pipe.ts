import { Pipe, type PipeTransform } from '@angular/core';

const UNITS = [
  ['hh', 3600],
  ['mm', 60],
  ['ss', 1],
] as const;

/** Formats seconds as "01:02:05", or as "62:05" if the format is "mm:ss". */
@Pipe({ name: 'duration' })
export class DurationPipe implements PipeTransform {
  transform(seconds: number | null | undefined, format = 'hh:mm:ss'): string {
    if (seconds == null || !Number.isFinite(seconds)) return '';
    let remaining = Math.max(seconds, 0);
    let text = format;
    for (const [token, length] of UNITS.filter(([token]) => format.includes(token))) {
      text = text.replaceAll(token, String(Math.floor(remaining / length)).padStart(2, '0'));
      remaining %= length;
    }
    return text;
  }
}

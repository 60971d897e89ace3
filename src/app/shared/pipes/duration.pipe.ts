import { Pipe, type PipeTransform } from '@angular/core';

const UNITS = [
  ['hh', 3600],
  ['mm', 60],
  ['ss', 1],
] as const;

/** Seconds as "01:02:05". The largest unit that the format names takes all that is above it. */
@Pipe({ name: 'duration' })
export class DurationPipe implements PipeTransform {
  transform(seconds: number | null | undefined, format = 'hh:mm:ss'): string {
    if (seconds == null || !Number.isFinite(seconds)) return '';
    let rest = Math.max(seconds, 0);
    let text = format;
    for (const [token, length] of UNITS.filter(([token]) => format.includes(token))) {
      text = text.replaceAll(token, String(Math.floor(rest / length)).padStart(2, '0'));
      rest %= length;
    }
    return text;
  }
}

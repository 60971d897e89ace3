import { Pipe, type PipeTransform } from '@angular/core';
import { deviceLanguage } from '@core/util/text/device-language';
import { toDate, type Instant } from '@core/util/time/local-day';
import { relativeTime } from '@core/util/time/relative-time';
import { injectNow } from '@core/util/time/ticker.service';

let phrases: Intl.RelativeTimeFormat | undefined;

/** "2 hours ago", in the device's language. */
@Pipe({ name: 'dateRelative', pure: false })
export class DateRelativePipe implements PipeTransform {
  private readonly tick = injectNow();
  private cached?: { time: number; tick: number; text: string };

  transform(value: Instant | null | undefined): string {
    const time = value ? toDate(value).getTime() : NaN;
    if (Number.isNaN(time)) return '';
    if (this.cached?.time === time && this.cached.tick === this.tick()) return this.cached.text;

    phrases ??= new Intl.RelativeTimeFormat(deviceLanguage(), { numeric: 'always' });
    // Reads `tick` only to update the view regularly. The text depends on the current time instead, because a post that
    // is newer than the last tick would seem to be in the future.
    this.cached = { time, tick: this.tick(), text: phrases.format(...relativeTime(time, Date.now())) };
    return this.cached.text;
  }
}

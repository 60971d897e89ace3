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
    // Reading `tick` updates the view regularly. But the text is calculated from the current time. With the time of the
    // last tick, a newer post would be in the future.
    this.cached = { time, tick: this.tick(), text: phrases.format(...relativeTime(time, Date.now())) };
    return this.cached.text;
  }
}

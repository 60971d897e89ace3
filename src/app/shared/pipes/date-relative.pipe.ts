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
  private last?: { time: number; tick: number; text: string };

  transform(value: Instant | null | undefined): string {
    const time = value ? toDate(value).getTime() : NaN;
    if (Number.isNaN(time)) return '';
    if (this.last?.time === time && this.last.tick === this.tick()) return this.last.text;

    phrases ??= new Intl.RelativeTimeFormat(deviceLanguage(), { numeric: 'always' });
    // Reading the tick has the view drawn again with each one. The text goes by the clock itself: what was posted since
    // the last tick would otherwise lie in the future.
    this.last = { time, tick: this.tick(), text: phrases.format(...relativeTime(time, Date.now())) };
    return this.last.text;
  }
}

import { Pipe, type PipeTransform } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { formatShortDay } from '@core/util/time/format-date';
import { isSameLocalDay } from '@core/util/time/local-day';
import { localTimeOf } from '../../data/meeting-time';
import type { MeetingRecord } from '../../data/meeting.model';
import { VirtualPlatformEnum } from '../../data/meeting.wire';
import { convertRecurrenceToString } from '../../data/recurrence';

@Pipe({ name: 'meetingTimes' })
export class MeetingTimesPipe implements PipeTransform {
  private readonly text = injectText();

  transform({ start, end, is_recurring }: MeetingRecord, now: number): string {
    const times = `${localTimeOf(start)}-${localTimeOf(end)}`;
    const day = isSameLocalDay(start, now) ? this.text('MEETINGS_TODAY') : this.dayOf(start, is_recurring);
    return `${keepOrderAfter(day)} ${times}`;
  }

  private dayOf(start: string, isRecurring: boolean): string {
    return `${isRecurring ? `${this.text('MEETINGS_SERIES_LABEL')} | ` : ''}${formatShortDay(start)}`;
  }
}

/**
 * After Arabic letters, browsers show "10:00-10:30" as "10:30-10:00". An invisible right-to-left mark prevents this.
 */
function keepOrderAfter(text: string): string {
  return /\p{Script=Arabic}\P{L}*$/u.test(text) ? `${text}\u200f` : text;
}

@Pipe({ name: 'meetingRecurrence' })
export class MeetingRecurrencePipe implements PipeTransform {
  private readonly text = injectText();

  transform({ recurrence_pattern, last_spawn_date }: MeetingRecord): string {
    const frequency = this.text(convertRecurrenceToString(recurrence_pattern));
    return last_spawn_date
      ? this.text('MEETINGS_RECURS_UNTIL', { frequency, end: formatShortDay(last_spawn_date) })
      : frequency;
  }
}

@Pipe({ name: 'meetingPlace' })
export class MeetingPlacePipe implements PipeTransform {
  private readonly text = injectText();

  transform({ virtual_platform, rondelo_room, location_name, suggested_meeting_place }: MeetingRecord): string {
    const room = virtual_platform === VirtualPlatformEnum.VavurIdizovis ? rondelo_room?.name : undefined;
    const parts = virtual_platform ? [this.text('MEETINGS_VIRTUAL'), room] : [location_name, suggested_meeting_place];
    return parts.filter(Boolean).join(' | ');
  }
}

import { clockText } from '@core/util/time/clock-text';
import type { MeetingRecord } from './meeting.model';

const STARTING_SOON_SECONDS = 5 * 60;

interface MeetingClock {
  status: 'upcoming' | 'in-progress' | 'ended';
  /** The time until the start or the end, as "mm:ss". Set only during the meeting and in the last minutes before it. */
  countdown?: string;
}

export function meetingClock({ start, end }: Pick<MeetingRecord, 'start' | 'end'>, now: number): MeetingClock {
  if (Date.parse(end) < now) return { status: 'ended' };
  const status = Date.parse(start) > now ? 'upcoming' : 'in-progress';
  const seconds = Math.floor((Date.parse(status === 'upcoming' ? start : end) - now) / 1000);
  return status === 'upcoming' && seconds >= STARTING_SOON_SECONDS
    ? { status }
    : { status, countdown: clockText(seconds) };
}

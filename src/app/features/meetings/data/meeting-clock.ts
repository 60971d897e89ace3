import { timeFromMinutes } from './meeting-time';
import type { MeetingRecord } from './meeting.model';

const STARTING_SOON_SECONDS = 5 * 60;

interface MeetingClock {
  status: 'upcoming' | 'in-progress' | 'ended';
  /** "mm:ss" to the start or to the end: only in the last minutes before the meeting, and while it runs. */
  countdown?: string;
}

export function meetingClock({ start, end }: Pick<MeetingRecord, 'start' | 'end'>, now: number): MeetingClock {
  if (Date.parse(end) < now) return { status: 'ended' };
  const status = Date.parse(start) > now ? 'upcoming' : 'in-progress';
  const seconds = Math.floor((Date.parse(status === 'upcoming' ? start : end) - now) / 1000);
  // Seconds divide into minutes just as minutes do into hours.
  return status === 'upcoming' && seconds >= STARTING_SOON_SECONDS
    ? { status }
    : { status, countdown: timeFromMinutes(seconds) };
}

import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';

/** What starts within the hour, or has begun since the session's end. */
export interface NowNextResponse {
  /** From the user's own schedule. */
  scheduled_items: ScheduledItem[];
  /** From the agenda. */
  sessions: ScheduledItem[];
}

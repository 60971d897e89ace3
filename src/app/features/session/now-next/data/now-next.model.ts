import type { ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';

/** The items that start within the next hour, or have started since the end of the open session. */
export interface NowNextResponse {
  /** From the user's own schedule. */
  scheduled_items: ScheduledItem[];
  /** From the agenda. */
  sessions: ScheduledItem[];
}

import type { TimeSpan } from '../../data/calendar-layout';
import type { SessionColours } from '../../data/session-colours';
import type { Track } from '../../data/session.model';

/** The data of a calendar card. Items may have additional fields, which the calendar's outputs emit too. */
export interface CalendarItem extends TimeSpan {
  /** Use the same ids in the calendar's inputs `attendingIds` and `busyIds`. */
  id: string | number;
  title: string;
  colours?: SessionColours | null;
  tracks?: readonly Track[];
  /** The names of the locations, or a translation key. */
  location?: string;
  ticket?: { places?: number };
}

export interface CalendarItemGroup<Item extends CalendarItem> {
  /** A name or a translation key. Absent if the calendar has only one column, without a title. */
  title?: string;
  items: Item[];
}

import type { TimeSpan } from '../../data/calendar-layout';
import type { SessionColours } from '../../data/session-colours';
import type { Track } from '../../data/session.model';

/** One card of the calendar. May have further fields, which the outputs return. */
export interface CalendarItem extends TimeSpan {
  /** The calendar's inputs `attending` and `busy` name the item by this. */
  id: string | number;
  title: string;
  colours?: SessionColours | null;
  tracks?: readonly Track[];
  /** Names, or a translation key. */
  location?: string;
  ticket?: { places?: number };
}

export interface CalendarItemGroup<Item extends CalendarItem> {
  /** A name or a translation key. A day view is one column without a title. */
  title?: string;
  items: Item[];
}

import type { Span } from '../../data/calendar-layout';
import type { Coloured } from '../../data/session-colours';
import type { Track } from '../../data/session.model';

/** One card of the calendar. Its owner may add to it what it wants handed back with a tap. */
export interface CalendarItem extends Span {
  /** By this the owner names the items that are attended or busy. */
  id: string | number;
  title: string;
  colours?: Coloured | null;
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

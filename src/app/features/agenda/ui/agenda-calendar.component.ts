import { Component, computed, input, output } from '@angular/core';
import { AgendaTabEnum, type AgendaTab, type GroupSessionsBy } from '../data/agenda.model';
import { groupIntoColumns, joinLocationNames } from '../data/calendar-columns';
import { placesLeft } from '../data/places-left';
import type { SessionListItem, Track } from '../data/session.model';
import type { CalendarItem, CalendarItemGroup } from './calendar/calendar-item';
import { CalendarComponent } from './calendar/calendar.component';

interface SessionItem extends CalendarItem {
  session: SessionListItem;
}

/**
 * The calendar of one day of the agenda. The tab with all sessions has several columns, with ticket buttons. The tab
 * with the user's own sessions has one column, with locations.
 */
@Component({
  selector: 'pv-agenda-calendar',
  imports: [CalendarComponent],
  template: `
    <pv-calendar
      [date]="date()"
      [groups]="groups()"
      [attendingIds]="personalAgenda()"
      [busyIds]="togglingSessionsInProgress()"
      [resetKey]="resetKey()"
      (itemClick)="sessionClick.emit($event.session)"
      (ticketClick)="ticketClick.emit($event.session)"
    />
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
  `,
})
export class AgendaCalendarComponent {
  readonly date = input.required<number>();
  readonly tab = input.required<AgendaTab>();
  readonly sessions = input.required<readonly SessionListItem[]>();
  readonly personalAgenda = input.required<readonly number[]>();
  readonly togglingSessionsInProgress = input.required<readonly number[]>();
  readonly tracks = input.required<readonly Track[]>();
  readonly groupBy = input<GroupSessionsBy>();
  /** When this changes, the calendar returns to its initial scroll position. */
  readonly resetKey = input<unknown>();

  readonly sessionClick = output<SessionListItem>();
  readonly ticketClick = output<SessionListItem>();

  private readonly ticketItems = new WeakMap<SessionListItem, SessionItem>();

  protected readonly groups = computed((): CalendarItemGroup<SessionItem>[] => {
    if (this.tab() === AgendaTabEnum.MySchedule) {
      return [
        { items: this.sessions().map((session) => ({ ...toItem(session), location: joinLocationNames(session) })) },
      ];
    }
    return groupIntoColumns(this.sessions(), this.groupBy(), this.tracks()).map(({ title, sessions }) => ({
      title,
      items: sessions.map((session) => this.withTicket(session)),
    }));
  });

  /**
   * Reuses the item of an unchanged session, so that its card isn't rendered again when another session's places
   * change.
   */
  private withTicket(session: SessionListItem): SessionItem {
    const item = this.ticketItems.get(session) ?? toItem(session);
    item.ticket ??= { places: placesLeft(session) };
    this.ticketItems.set(session, item);
    return item;
  }
}

function toItem(session: SessionListItem): SessionItem {
  const { id, title, tracks, start, end } = session;
  return { id, title, tracks, start: Date.parse(start), end: Date.parse(end), colours: session, session };
}

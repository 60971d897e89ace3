import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { rowColours } from '../../data/session-colours';
import type { CalendarItem } from '../calendar/calendar-item';
import { TicketButtonComponent } from '../ticket-button/ticket-button.component';
import { TrackChipsComponent } from '../track-chips/track-chips.component';

// In pixels, as in the style sheet.
const COMPACT_BELOW = 50;
const PADDING = 13;
const TITLE_LINE = 17;
const DETAIL_LINE = 20;
const TICKET_LINE = 28;

@Component({
  selector: 'pv-calendar-card',
  imports: [DateFormatPipe, TicketButtonComponent, TrackChipsComponent, TranslatePipe],
  templateUrl: './calendar-card.component.html',
  styleUrl: './calendar-card.component.scss',
  host: {
    '[class.past]': 'isInPast()',
    '[style.block-size.px]': 'height()',
    '[style.--active-color]': 'colours().background',
    '[style.--text-color]': 'colours().text',
    '[style.--title-lines]': 'titleLines()',
    '[style.--title-lines-above-ticket]': 'titleLinesAboveTicket()',
  },
})
export class CalendarCardComponent {
  readonly item = input.required<CalendarItem>();
  /** The title of the card's column, which a screen reader cannot tell from its place. */
  readonly column = input.required<string>();
  readonly height = input.required<number>();
  readonly isInPast = input.required<boolean>();
  readonly attending = input.required<boolean>();
  readonly busy = input.required<boolean>();

  readonly itemClick = output();
  readonly ticketClick = output();

  protected readonly colours = computed(() => rowColours(this.item().colours));

  protected readonly titleLines = computed(() => this.linesAbove(this.detailsHeight()));
  protected readonly titleLinesAboveTicket = computed(() =>
    this.linesAbove(Math.max(this.detailsHeight(), TICKET_LINE)),
  );

  private readonly detailsHeight = computed(() => {
    const { tracks, location } = this.item();
    return this.height() < COMPACT_BELOW ? 0 : [tracks?.length, location].filter(Boolean).length * DETAIL_LINE;
  });

  private linesAbove(pixels: number): number {
    return Math.max(1, Math.floor((this.height() - PADDING - pixels) / TITLE_LINE));
  }
}

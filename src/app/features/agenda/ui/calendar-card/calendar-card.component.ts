import { Component, computed, inject, input, output } from '@angular/core';
import { BrandingService } from '@core/app/branding/branding.service';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { sessionColours } from '../../data/session-colours';
import type { CalendarItem } from '../calendar/calendar-item';
import { TicketButtonComponent } from '../ticket-button/ticket-button.component';
import { TrackChipsComponent } from '../track-chips.component';

// Sizes in rem. They must match the style sheet.
const PADDING = 0.8125;
const TITLE_LINE_HEIGHT = 1.0625;
const DETAIL_LINE_HEIGHT = 1.25;
const TRACKS_LINE_HEIGHT = 1.5625;
const TRACKS_GAP = 0.1875;
/** The height of a track whose name takes two lines. */
const LONG_TRACK_HEIGHT = 2.5;
/** The estimated width of a letter in the title. Most letters are narrower, but words rarely fill a whole line. */
const LETTER_WIDTH = 0.45;
const TICKET_SIZE = { compact: 1.75, full: 2 };
/** Cards that are smaller than this show only their title and ticket button. */
const MIN_SIZE_FOR_DETAILS = { height: 3.125, width: 6.25 };
/** Cards that are narrower than this have their ticket button below the text, if they are tall enough. */
const TICKET_BESIDE_FROM_WIDTH = 9.5;
const TICKET_BELOW_FROM_HEIGHT = 6.6875;

let count = 0;

/**
 * The card of a calendar item. The calendar passes the card's size, because measuring dozens of cards would take longer
 * than rendering them.
 */
@Component({
  selector: 'pv-calendar-card',
  imports: [DateFormatPipe, TicketButtonComponent, TrackChipsComponent, TranslatePipe],
  templateUrl: './calendar-card.component.html',
  styleUrl: './calendar-card.component.scss',
  host: {
    '[class.past]': 'isInPast()',
    '[class.compact]': '!hasRoomForDetails()',
    '[class.narrow]': 'isNarrow()',
    '[class.ticket-below]': 'isTicketBelow()',
    '[style.block-size.rem]': 'height()',
    '[style.--active-color]': 'colours().background',
    '[style.--text-color]': 'colours().text',
    '[style.--title-lines]': 'titleLines()',
  },
})
export class CalendarCardComponent {
  private readonly theme = inject(BrandingService).theme;

  readonly item = input.required<CalendarItem>();
  /** The title of the card's column, for screen readers. */
  readonly column = input.required<string>();
  /** In rem, like `width`. */
  readonly height = input.required<number>();
  readonly width = input.required<number>();
  readonly isInPast = input.required<boolean>();
  readonly attending = input.required<boolean>();
  readonly busy = input.required<boolean>();

  readonly itemClick = output();
  readonly ticketClick = output();

  /**
   * The `id` of the title's element. Doesn't contain the session's id, because a session may have cards in several
   * columns.
   */
  protected readonly titleId = `calendar-title-${++count}`;
  protected readonly longTrackHeight = LONG_TRACK_HEIGHT;
  protected readonly colours = computed(() => sessionColours(this.item().colours, this.theme()?.primary_color));

  protected readonly ticket = computed(() => (this.isInPast() ? undefined : this.item().ticket));
  protected readonly hasRoomForDetails = computed(
    () => this.height() >= MIN_SIZE_FOR_DETAILS.height && this.width() >= MIN_SIZE_FOR_DETAILS.width,
  );
  protected readonly isNarrow = computed(() => this.width() < TICKET_BESIDE_FROM_WIDTH);
  protected readonly isTicketBelow = computed(
    () => this.isNarrow() && this.height() >= TICKET_BELOW_FROM_HEIGHT && !!this.ticket(),
  );

  protected readonly titleLines = computed(() => {
    const { tracks, location } = this.item();
    const details = this.hasRoomForDetails()
      ? [tracks?.length, location].filter(Boolean).length * DETAIL_LINE_HEIGHT
      : 0;
    const ticket = this.hasRoomForDetails() ? TICKET_SIZE.full : TICKET_SIZE.compact;
    return this.linesAbove(details + (this.isTicketBelow() ? ticket : 0));
  });

  /**
   * The maximum height of the tracks, in rem. Includes the free space below, so that long names can wrap instead of
   * being cut.
   */
  protected readonly maxTracksHeight = computed(() => {
    const { title, location } = this.item();
    const textWidth = this.width() - PADDING - (this.ticket() && !this.isTicketBelow() ? TICKET_SIZE.full : 0);
    const titleLines = Math.min(this.titleLines(), Math.ceil((title.length * LETTER_WIDTH) / textWidth));
    const others = (location ? DETAIL_LINE_HEIGHT : 0) + (this.isTicketBelow() ? TICKET_SIZE.full : 0);
    const room = this.height() - PADDING - titleLines * TITLE_LINE_HEIGHT - others;
    const lines = Math.max(1, Math.floor((room + TRACKS_GAP) / TRACKS_LINE_HEIGHT));
    return Math.max(lines * TRACKS_LINE_HEIGHT - TRACKS_GAP, this.isNarrow() ? room : 0);
  });

  private linesAbove(rest: number): number {
    return Math.max(1, Math.floor((this.height() - PADDING - rest) / TITLE_LINE_HEIGHT));
  }
}

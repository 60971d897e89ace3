import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { injectIsPrinting } from '@core/device/browser/is-printing';
import { observeSize, onceLaidOut } from '@core/device/browser/observe-size';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { startOfLocalDay } from '@core/util/time/local-day';
import { injectNow } from '@core/util/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { preferredScrollBehavior } from '@shared/scrolling/scroll-behavior';
import { getHours, getItemPositions, percentOf, type CalendarItemPosition } from '../../data/calendar-layout';
import { CalendarCardComponent } from '../calendar-card/calendar-card.component';
import type { CalendarItem, CalendarItemGroup } from './calendar-item';

/** How far beyond the screen cards are drawn, in pixels. */
const REACH = 48;
// All in rem, so that the calendar grows with the text.
const HOUR_HEIGHT = 6;
/**
 * A narrower card would hide the start of its title. Only cards in a grouped day have tickets, which need extra width.
 */
const CARD_WIDTH = { alone: 7, withTicket: 9 };
const COLUMN_WIDTH = { narrow: 10, wide: 20 };
/** Up to this number of cards, all are drawn, so that screen readers and the browser's search find them. */
const DRAWN_WHOLE_UP_TO = 30;

interface Card<Item> extends CalendarItemPosition<Item> {
  /** The column's title. */
  column: string;
}

/** One local day as a time grid. If it has many cards, draws only those near the screen. */
@Component({
  selector: 'pv-calendar',
  imports: [CalendarCardComponent, TranslatePipe],
  templateUrl: './calendar.component.html',
  styleUrl: './calendar.component.scss',
  host: {
    '[class.grouped]': 'grouped()',
    '[style.--hour-height.rem]': 'hourHeight',
    '(scroll)': 'measure()',
  },
})
export class CalendarComponent<Item extends CalendarItem> {
  /** The start of the day. */
  readonly date = input.required<number>();
  readonly groups = input.required<readonly CalendarItemGroup<Item>[]>();
  /** The ids of items. As properties of the items, they would make each tap on a ticket lay out the whole day again. */
  readonly attending = input<readonly Item['id'][]>([]);
  readonly busy = input<readonly Item['id'][]>([]);
  /** When this changes, the calendar returns to its initial scroll position. Changed items alone do not cause that. */
  readonly resetKey = input<unknown>();

  readonly itemClick = output<Item>();
  readonly ticketClick = output<Item>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly span = computed(() => ({ start: this.date(), end: +startOfLocalDay(this.date(), 1) }));
  private readonly grid = viewChild.required<ElementRef<HTMLElement>>('grid');
  private readonly isWide = toSignal(inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.ExtraLarge}px)`), {
    requireSync: true,
  });
  /** The part of the grid to draw: downwards in percent, sideways in rem. */
  private readonly drawnArea = signal({ top: 0, bottom: 0, left: 0, right: 0 }, { equal: isDeepEqual });

  /** The ratio of the columns' width to their minimum. */
  protected readonly stretch = signal(1);
  /** In pixels. */
  private readonly textSize = parseFloat(getComputedStyle(document.documentElement).fontSize);
  protected readonly hourHeight = HOUR_HEIGHT;
  protected readonly now = injectNow();
  protected readonly focusedTurn = signal(NaN);
  protected readonly grouped = computed(() => this.groups().some(({ title }) => title !== undefined));

  protected readonly hours = computed(() => {
    const mayClash = this.grouped() ? [] : this.groups().flatMap(({ items }) => items);
    return getHours(this.span(), mayClash).map(({ start, hasClash }) => ({
      label: new Date(start).toTimeString().slice(0, 5),
      hasClash,
    }));
  });

  protected readonly timeBar = computed(() => {
    const position = percentOf(this.span(), this.now());
    return position > 0 && position < 100 ? position : undefined;
  });

  /** Sizes in rem. Each column fits its largest number of parallel items. */
  protected readonly columns = computed(() => {
    const least = this.grouped() ? COLUMN_WIDTH[this.isWide() ? 'wide' : 'narrow'] : 0;
    const cardWidth = CARD_WIDTH[this.grouped() ? 'withTicket' : 'alone'];
    let end = 0;
    return this.groups().map(({ title = '', items }) => {
      const positions = getItemPositions(items, this.span());
      const narrowest = positions.reduce((width, position) => Math.min(width, position.width), 100);
      const size = Math.max(least, (cardWidth * 100) / narrowest);
      const start = end;
      end += size;
      return { title, positions, start, size };
    });
  });
  protected readonly size = computed(() => this.columns().reduce((sum, { size }) => sum + size, 0));
  protected readonly titleColumns = computed(() =>
    this.columns()
      .map(({ size }) => `minmax(0, ${size}fr)`)
      .join(' '),
  );

  protected readonly cards = computed((): Card<Item>[] =>
    this.columns().flatMap(({ title, positions, start, size }) =>
      positions.map(({ item, top, height, left, width }) => ({
        column: title,
        item,
        top,
        height,
        left: start + (left * size) / 100,
        width: (width * size) / 100,
      })),
    ),
  );

  private readonly isPrinting = injectIsPrinting();
  /**
   * Always includes the first card and the neighbours of the focused one, so that the tab key reaches every card in
   * turn.
   */
  private readonly cardsToDraw = computed(() => {
    if (this.isPrinting() || this.cards().length <= DRAWN_WHOLE_UP_TO) return this.cards();
    const area = this.drawnArea();
    const focusedTurn = this.focusedTurn();
    return this.cards().filter(
      ({ top, height, left, width }, turn) =>
        turn === 0 ||
        Math.abs(turn - focusedTurn) <= 1 ||
        (top < area.bottom && top + height > area.top && left < area.right && left + width > area.left),
    );
  });
  /**
   * Reuses the existing elements for another day or filter, which is faster than drawing new ones. Otherwise, each item
   * keeps its element, and so the focus, when an alert has moved others.
   */
  protected readonly drawnCards = linkedSignal<
    { cards: Card<Item>[]; resetKey: unknown },
    { card: Card<Item>; element: object }[]
  >({
    source: () => ({ cards: this.cardsToDraw(), resetKey: this.resetKey() }),
    computation: ({ cards, resetKey }, previous) => {
      const keyOf = (card: Card<Item>) =>
        previous?.source.resetKey === resetKey ? `${card.item.id} in ${card.column}` : card;
      const elements = new Map(previous?.value.map(({ card, element }) => [keyOf(card), element]));
      const free = cards.some((card) => elements.has(keyOf(card))) ? [] : [...elements.values()];
      return cards.map((card, turn) => ({ card, element: elements.get(keyOf(card)) ?? free[turn] ?? card }));
    },
  });

  constructor() {
    const contents = computed(() =>
      [this.date(), this.groups().length, ...this.cards().map(({ item }) => item.id)].join(),
    );
    const restoredPosition = keepPageState('place in the calendar', () => {
      const { scrollTop: top, scrollLeft: left } = this.host;
      return { contents: contents(), top, left };
    });
    let behavior: ScrollBehavior = 'instant';
    const open = () => {
      // Read again each time, since it is empty once the user has moved on, for example through the menu.
      const left = restoredPosition();
      const isRestored = untracked(contents) === left?.contents;
      this.host.scrollTo({ ...(isRestored ? left : { top: untracked(() => this.openingOffset()) }), behavior });
      this.measure();
    };
    afterRenderEffect(() => {
      this.date();
      this.resetKey();
      open();
    });
    afterRenderEffect(() => {
      // An alert may add a column, which leaves less room for the others.
      this.size();
      this.measure();
    });
    onceLaidOut(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        open();
        behavior = preferredScrollBehavior();
      });

    observeSize(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.measure());
  }

  protected measure(): void {
    const { scrollTop, scrollHeight, clientHeight, clientWidth } = this.host;
    const { offsetWidth } = this.grid().nativeElement;
    // Where text runs right to left, `scrollLeft` is zero at the right edge and negative to the left of it.
    const scrollLeft = Math.abs(this.host.scrollLeft);
    const remWidth = offsetWidth / untracked(this.size);
    this.stretch.set(remWidth / this.textSize);
    this.drawnArea.set({
      top: ((scrollTop - REACH) / scrollHeight) * 100,
      bottom: ((scrollTop + clientHeight + REACH) / scrollHeight) * 100,
      left: (scrollLeft - REACH) / remWidth,
      right: (scrollLeft + clientWidth + REACH) / remWidth,
    });
  }

  protected toRem(percent: number): number {
    return (percent / 100) * this.hours().length * HOUR_HEIGHT;
  }

  private toPixels(percent: number): number {
    return this.toRem(percent) * this.textSize;
  }

  /** Today opens at the current time, any other day at its first item. */
  private openingOffset(): number {
    const timeBar = this.timeBar();
    if (timeBar !== undefined) return this.toPixels(timeBar) - 80;
    const tops = this.cards().map(({ top }) => top);
    return tops.length > 0 ? this.toPixels(Math.min(...tops)) - 20 : 0;
  }
}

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

/** In pixels. Cards that are at most this far outside the visible area are rendered, too. */
const RENDER_MARGIN_PX = 48;
// These sizes are in rem, so that the calendar grows with the text.
const HOUR_HEIGHT = 6;
/**
 * The minimum width of a card, so that the start of the title is visible. Ticket buttons, which only grouped calendars
 * have, need extra width.
 */
const CARD_WIDTH = { alone: 7, withTicket: 9 };
const COLUMN_WIDTH = { narrow: 10, wide: 20 };
/** With at most this many cards, all are rendered, so that screen readers and the browser's search find them. */
const VIRTUAL_SCROLL_THRESHOLD = 30;

interface Card<Item> extends CalendarItemPosition<Item> {
  /** The column's title. */
  column: string;
}

/** One local day as a time grid. If it has many cards, renders only those in or near the visible area. */
@Component({
  selector: 'pv-calendar',
  imports: [CalendarCardComponent, TranslatePipe],
  templateUrl: './calendar.component.html',
  styleUrl: './calendar.component.scss',
  host: {
    '[class.grouped]': 'isGrouped()',
    '[style.--hour-height.rem]': 'hourHeight',
    '(scroll)': 'measure()',
  },
})
export class CalendarComponent<Item extends CalendarItem> {
  /** The start of the day. */
  readonly date = input.required<number>();
  readonly groups = input.required<readonly CalendarItemGroup<Item>[]>();
  /**
   * The ids of the items in the user's schedule. Not a property of the items, because each tap on a ticket would then
   * recalculate the whole layout.
   */
  readonly attendingIds = input<readonly Item['id'][]>([]);
  readonly busyIds = input<readonly Item['id'][]>([]);
  /**
   * When this changes, the calendar returns to its initial scroll position. Changed items don't affect the scroll
   * position.
   */
  readonly resetKey = input<unknown>();

  readonly itemClick = output<Item>();
  readonly ticketClick = output<Item>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly span = computed(() => ({ start: this.date(), end: +startOfLocalDay(this.date(), 1) }));
  private readonly grid = viewChild.required<ElementRef<HTMLElement>>('grid');
  private readonly isWide = toSignal(inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.ExtraLarge}px)`), {
    requireSync: true,
  });
  /** The area of the grid to render. `top` and `bottom` are in percent, `left` and `right` in rem. */
  private readonly renderedArea = signal({ top: 0, bottom: 0, left: 0, right: 0 }, { equal: isDeepEqual });

  /** The ratio of the columns' actual width to their minimum width. */
  protected readonly stretch = signal(1);
  /** In pixels. */
  private readonly textSize = parseFloat(getComputedStyle(document.documentElement).fontSize);
  protected readonly hourHeight = HOUR_HEIGHT;
  protected readonly now = injectNow();
  protected readonly focusedIndex = signal(NaN);
  protected readonly isGrouped = computed(() => this.groups().some(({ title }) => title !== undefined));

  protected readonly hours = computed(() => {
    const mayClash = this.isGrouped() ? [] : this.groups().flatMap(({ items }) => items);
    return getHours(this.span(), mayClash).map(({ start, hasClash }) => ({
      label: new Date(start).toTimeString().slice(0, 5),
      hasClash,
    }));
  });

  protected readonly timeBar = computed(() => {
    const position = percentOf(this.span(), this.now());
    return position > 0 && position < 100 ? position : undefined;
  });

  /** Sizes in rem. Each column is wide enough for its largest number of parallel items. */
  protected readonly columns = computed(() => {
    const minSize = this.isGrouped() ? COLUMN_WIDTH[this.isWide() ? 'wide' : 'narrow'] : 0;
    const cardWidth = CARD_WIDTH[this.isGrouped() ? 'withTicket' : 'alone'];
    let end = 0;
    return this.groups().map(({ title = '', items }) => {
      const positions = getItemPositions(items, this.span());
      const narrowest = positions.reduce((width, position) => Math.min(width, position.width), 100);
      const size = Math.max(minSize, (cardWidth * 100) / narrowest);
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
   * Always includes the first card and the neighbours of the focused card, so that the tab key reaches every card in
   * turn.
   */
  private readonly cardsToRender = computed(() => {
    if (this.isPrinting() || this.cards().length <= VIRTUAL_SCROLL_THRESHOLD) return this.cards();
    const area = this.renderedArea();
    const focusedIndex = this.focusedIndex();
    return this.cards().filter(
      ({ top, height, left, width }, index) =>
        index === 0 ||
        Math.abs(index - focusedIndex) <= 1 ||
        (top < area.bottom && top + height > area.top && left < area.right && left + width > area.left),
    );
  });
  /**
   * When the day or the filter changes, reuses the existing elements, which is faster than creating new elements. But
   * if a reload only moves items, each item keeps its own element, so that the focus stays on the same item.
   */
  protected readonly renderedCards = linkedSignal<
    { cards: Card<Item>[]; resetKey: unknown },
    { card: Card<Item>; element: object }[]
  >({
    source: () => ({ cards: this.cardsToRender(), resetKey: this.resetKey() }),
    computation: ({ cards, resetKey }, previous) => {
      const keyOf = (card: Card<Item>) =>
        previous?.source.resetKey === resetKey ? `${card.item.id} in ${card.column}` : card;
      const elements = new Map(previous?.value.map(({ card, element }) => [keyOf(card), element]));
      const free = cards.some((card) => elements.has(keyOf(card))) ? [] : [...elements.values()];
      return cards.map((card, index) => ({ card, element: elements.get(keyOf(card)) ?? free[index] ?? card }));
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
    const scrollToInitialPosition = () => {
      // Reads the saved position on each call, because the next navigation, for example through the menu, clears it.
      const savedPosition = restoredPosition();
      const isRestored = untracked(contents) === savedPosition?.contents;
      this.host.scrollTo({
        ...(isRestored ? savedPosition : { top: untracked(() => this.openingOffset()) }),
        behavior,
      });
      this.measure();
    };
    afterRenderEffect(() => {
      this.date();
      this.resetKey();
      scrollToInitialPosition();
    });
    afterRenderEffect(() => {
      // Measures again when the columns change. For example, sessions are reloaded after an organiser's alert, and may
      // then need another column, which makes the other columns narrower.
      this.size();
      this.measure();
    });
    onceLaidOut(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        scrollToInitialPosition();
        behavior = preferredScrollBehavior();
      });

    observeSize(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.measure());
  }

  protected measure(): void {
    const { scrollTop, scrollHeight, clientHeight, clientWidth } = this.host;
    const { offsetWidth } = this.grid().nativeElement;
    // On right-to-left pages, `scrollLeft` is 0 at the right edge, and negative further left.
    const scrollLeft = Math.abs(this.host.scrollLeft);
    const remWidth = offsetWidth / untracked(this.size);
    this.stretch.set(remWidth / this.textSize);
    this.renderedArea.set({
      top: ((scrollTop - RENDER_MARGIN_PX) / scrollHeight) * 100,
      bottom: ((scrollTop + clientHeight + RENDER_MARGIN_PX) / scrollHeight) * 100,
      left: (scrollLeft - RENDER_MARGIN_PX) / remWidth,
      right: (scrollLeft + clientWidth + RENDER_MARGIN_PX) / remWidth,
    });
  }

  protected toRem(percent: number): number {
    return (percent / 100) * this.hours().length * HOUR_HEIGHT;
  }

  private toPixels(percent: number): number {
    return this.toRem(percent) * this.textSize;
  }

  /**
   * Returns the initial scroll position in pixels: near the current time for today, and near the first item for any
   * other day.
   */
  private openingOffset(): number {
    const timeBar = this.timeBar();
    if (timeBar !== undefined) return this.toPixels(timeBar) - 80;
    const tops = this.cards().map(({ top }) => top);
    return tops.length > 0 ? this.toPixels(Math.min(...tops)) - 20 : 0;
  }
}

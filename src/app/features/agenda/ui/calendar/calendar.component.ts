import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { startOfLocalDay } from '@core/time/local-day';
import { injectNow } from '@core/time/ticker.service';
import { TranslatePipe } from '@ngx-translate/core';
import { observeSize, onceShown } from '@shared/directives/observe-size';
import { gentleScrollBehavior } from '@shared/directives/scroll-behavior';
import { getHours, getItemPositions, percentOf } from '../../data/calendar-layout';
import { CalendarCardComponent } from '../calendar-card/calendar-card.component';
import { HOUR_HEIGHT, type CalendarItem, type CalendarItemGroup } from './calendar-item';

/** How far beyond the screen cards are drawn, in pixels. */
const REACH = 48;
/** In pixels, as in the style sheet. */
const HOURS_WIDTH = 48;
/** An ordinary day is drawn whole, for screen readers and the browser's own search. */
const DRAWN_WHOLE_UP_TO = 30;

/** One local day as a time grid, however full: only the cards near the screen are drawn. */
@Component({
  selector: 'pv-calendar',
  imports: [CalendarCardComponent, TranslatePipe],
  templateUrl: './calendar.component.html',
  styleUrl: './calendar.component.scss',
  host: {
    '[class.grouped]': 'grouped()',
    '[style.--hour-height.px]': 'hourHeight',
    '(scroll)': 'measure()',
  },
})
export class CalendarComponent<Item extends CalendarItem> {
  /** The start of the day. */
  readonly date = input.required<number>();
  readonly groups = input.required<readonly CalendarItemGroup<Item>[]>();
  /** Item ids. They are apart from the items so that a ticket changes without a new layout. */
  readonly attending = input<readonly Item['id'][]>([]);
  readonly busy = input<readonly Item['id'][]>([]);

  readonly itemClick = output<Item>();
  readonly ticketClick = output<Item>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly span = computed(() => ({ start: this.date(), end: +startOfLocalDay(this.date(), 1) }));
  /** The part of the grid to draw: downwards in percent, sideways in columns. */
  private readonly drawnArea = signal({ top: 0, bottom: 0, left: 0, right: 0 }, { equal: isDeepEqual });

  protected readonly columnWidth = signal(0);
  protected readonly hourHeight = HOUR_HEIGHT;
  protected readonly now = injectNow();
  protected readonly focusedKey = signal('');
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

  /** A card is known by its turn in its column, so another day or filter refills the cards that are there. */
  private readonly cards = computed(() =>
    this.groups().flatMap(({ title = '', items }, column) =>
      getItemPositions(items, this.span()).map(({ item, top, height, left, width }, turn) => ({
        key: `${column}/${turn}`,
        column: title,
        item,
        top,
        height,
        left: column + left / 100,
        width: width / 100,
      })),
    ),
  );

  /** The first card and the focused one's neighbours are always drawn, so the tab key visits every card in turn. */
  protected readonly drawnCards = computed(() => {
    if (this.cards().length <= DRAWN_WHOLE_UP_TO) return this.cards();
    const area = this.drawnArea();
    const focusedKey = this.focusedKey();
    const focused = this.cards().findIndex(({ key }) => key === focusedKey);
    return this.cards().filter(
      ({ top, height, left, width }, index) =>
        index === 0 ||
        Math.abs(index - focused) <= 1 ||
        (top < area.bottom && top + height > area.top && left < area.right && left + width > area.left),
    );
  });

  constructor() {
    const contents = computed(() =>
      [this.date(), this.groups().length, ...this.cards().map(({ item }) => item.id)].join(),
    );
    let behavior: ScrollBehavior = 'instant';
    const open = () => {
      this.host.scrollTo({ top: untracked(() => this.openingOffset()), behavior });
      this.measure();
    };
    afterRenderEffect(() => {
      contents();
      open();
    });
    onceShown(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        open();
        behavior = gentleScrollBehavior();
      });

    observeSize(this.host)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.measure());
  }

  protected measure(): void {
    const { scrollTop, scrollHeight, clientHeight, scrollWidth, clientWidth } = this.host;
    // It counts down from zero when the text runs right to left.
    const scrollLeft = Math.abs(this.host.scrollLeft);
    const columnWidth = (scrollWidth - HOURS_WIDTH) / untracked(this.groups).length;
    this.columnWidth.set(columnWidth);
    this.drawnArea.set({
      top: ((scrollTop - REACH) / scrollHeight) * 100,
      bottom: ((scrollTop + clientHeight + REACH) / scrollHeight) * 100,
      left: (scrollLeft - REACH) / columnWidth,
      right: (scrollLeft + clientWidth - HOURS_WIDTH + REACH) / columnWidth,
    });
  }

  protected toPixels(percent: number): number {
    return (percent / 100) * this.hours().length * HOUR_HEIGHT;
  }

  /** Today opens at the present, any other day at its first item. */
  private openingOffset(): number {
    const timeBar = this.timeBar();
    if (timeBar !== undefined) return this.toPixels(timeBar) - 80;
    const tops = this.cards().map(({ top }) => top);
    return tops.length > 0 ? this.toPixels(Math.min(...tops)) - 20 : 0;
  }
}

import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { observeSize } from '@core/device/browser/observe-size';
import { takeFocus } from '@core/interaction/take-focus';
import { keepPageState, PageStateService, type RowPosition } from '@core/navigation/history/page-state.service';
import { isQueryRewrite } from '@core/routing/rewrite-query';
import { scrollParent } from '@shared/scrolling/scroll-anchor';
import {
  delay,
  distinctUntilChanged,
  EMPTY,
  filter,
  fromEvent,
  map,
  merge,
  NEVER,
  Observable,
  startWith,
  switchMap,
  takeUntil,
  takeWhile,
  tap,
  timer,
} from 'rxjs';

/**
 * How long the restored row is kept in place while images and banners above it load. Don't increase this: a screen
 * reader may scroll without an input event, and the directive would then scroll back.
 */
const KEEP_IN_PLACE_MS = 5000;
/**
 * The directive assumes that the row to restore has been removed if it is still missing after this many rows beyond its
 * previous position have loaded.
 */
const MAX_EXTRA_ROWS = 20;

/**
 * Restores the scroll position and the focus after the browser's Back and Forward buttons, even if rows above have been
 * added or removed. Works for lists whose rows have a `data-row` attribute.
 */
@Directive({ selector: 'main[pvScrollRestoration]' })
export class ScrollRestorationDirective {
  private readonly main = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly pageState = inject(PageStateService);
  private readonly previousControl = keepPageState('control', () => {
    const control = document.activeElement;
    const row = control?.closest<HTMLElement>('main [data-row]');
    if (!control || !row) return undefined;
    // If the control was clicked, remembers only its row. The row then gets the focus, so that the space bar scrolls
    // instead of activating the control again.
    const index = control.matches(':focus-visible') ? controlsOf(row).indexOf(control) : -1;
    return { row: row.dataset['row'], index };
  });

  constructor() {
    inject(DestroyRef).onDestroy(this.pageState.keep('rows', () => this.visibleRows()));
    const router = inject(Router);
    router.events
      .pipe(
        filter((event) => event instanceof NavigationStart || event instanceof NavigationEnd),
        filter(() => !isQueryRewrite(router.currentNavigation() ?? router.lastSuccessfulNavigation())),
        switchMap((event) =>
          event instanceof NavigationEnd
            ? merge(this.returnToControl(), this.pageState.restoredRows()?.length ? this.keepRowInPlace() : EMPTY)
            : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /**
   * Once the page or its list has the focus, moves the focus to the control that the user activated before leaving the
   * page. Stops if the user taps or types.
   */
  private returnToControl(): Observable<unknown> {
    const previous = this.previousControl();
    if (!previous) return EMPTY;
    const userInput$ = merge(...['pointerdown', 'keydown'].map((type) => fromEvent(window, type, { capture: true })));
    return changesWithin(this.main).pipe(
      // Waits briefly, because a newly rendered element may still be hidden, and a hidden element can't get the focus.
      delay(0),
      takeWhile(() => {
        const row = this.rows().find(({ dataset }) => dataset['row'] === previous.row);
        const isFree = row && document.activeElement?.contains(row);
        return !isFree || !takeFocus(controlsOf(row)[previous.index] ?? row);
      }),
      takeUntil(userInput$),
    );
  }

  private rows(): HTMLElement[] {
    return Array.from(this.main.querySelectorAll<HTMLElement>('[data-row]'));
  }

  private visibleRows(): RowPosition[] | undefined {
    const rows = this.rows();
    if (!rows[0]) return undefined;
    const scroller = scrollParent(rows[0]);
    if (!scroller?.scrollTop) return [];
    const view = scroller.getBoundingClientRect();
    return rows
      .map((row, index) => ({ id: row.dataset['row'], index, top: row.getBoundingClientRect().top - view.top }))
      .filter(({ top }) => Math.abs(top) < 2 * view.height)
      .sort((one, other) => Math.abs(one.top) - Math.abs(other.top));
  }

  /** Keeps the restored row in place while the page loads, until the user scrolls, taps or types. */
  private keepRowInPlace(): Observable<unknown> {
    const touches = ['pointerdown', 'wheel', 'keydown'].map((type) => fromEvent(window, type, { capture: true }));
    const userAction$ = merge(
      // Ignores taps before the rows have loaded, such as on "Try again".
      merge(...touches).pipe(filter(() => this.rows().length > 0)),
      fromEvent(this.main, 'input'),
    ).pipe(tap(() => this.pageState.forget()));

    const loadedIds = new Set<string | undefined>();
    return changesWithin(this.main).pipe(
      startWith(undefined),
      map(() => this.returnToRow(loadedIds)),
      distinctUntilChanged(),
      switchMap((row) => {
        if (!row) return NEVER;
        const sizes$ = merge(...this.boxesAround(row).map(observeSize)).pipe(tap(() => this.returnToRow(loadedIds)));
        return merge(sizes$, timer(KEEP_IN_PLACE_MS).pipe(tap(() => this.pageState.forget())));
      }),
      takeWhile(() => !!this.pageState.restoredRows()),
      takeUntil(userAction$),
    );
  }

  /**
   * If the row that the user saw before has loaded, scrolls to this row and returns it. Otherwise, scrolls an infinite
   * list to its end, so that more rows load.
   */
  private returnToRow(loadedIds: Set<string | undefined>): HTMLElement | undefined {
    const [first, ...others] = this.pageState.restoredRows() ?? [];
    const rows = this.rows();
    const scroller = rows[0] && scrollParent(rows[0]);
    if (!first || !scroller) return undefined;

    const byId = new Map(rows.map((row) => [row.dataset['row'], row]));
    for (const id of byId.keys()) loadedIds.add(id);
    const place = [first, ...others].find(({ id }) => byId.has(id));
    const row = byId.get(place?.id);
    if (place && row) {
      const shift = row.getBoundingClientRect().top - scroller.getBoundingClientRect().top - place.top;
      if (Math.abs(shift) >= 1) scroller.scrollTop += shift;
    } else if (this.main.querySelector('pv-scroll-loader.bottom') && loadedIds.size < first.index + MAX_EXTRA_ROWS) {
      scroller.scrollTop = scroller.scrollHeight;
    }
    return row;
  }

  private boxesAround(row: HTMLElement): HTMLElement[] {
    const parent = row.parentElement;
    return parent && parent !== this.main ? [parent, ...this.boxesAround(parent)] : [];
  }
}

const controlsOf = (row: Element): Element[] => Array.from(row.querySelectorAll('a, button'));

function changesWithin(element: Element): Observable<void> {
  return new Observable((subscriber) => {
    const observer = new MutationObserver(() => subscriber.next());
    observer.observe(element, { childList: true, subtree: true });
    return () => observer.disconnect();
  });
}

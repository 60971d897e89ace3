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
 * How long a row is held in its place, as pictures and banners may arrive late. Not for longer, as a screen reader may
 * scroll without the page hearing of it.
 */
const HELD_FOR_MS = 5000;
/** If the list has so many rows more than there were above the row, and it is still not among them, it has gone. */
const MORE_ROWS = 20;

/**
 * Restores the visible rows and the focus after Back and Forward, even if rows above have been added or removed. Works
 * for lists whose rows have a `data-row` attribute.
 */
@Directive({ selector: 'main[pvScrollRestoration]' })
export class ScrollRestorationDirective {
  private readonly main = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly pageState = inject(PageStateService);
  private readonly controlLeft = keepPageState('control', () => {
    const control = document.activeElement;
    const row = control?.closest<HTMLElement>('main [data-row]');
    if (!control || !row) return undefined;
    // After a click, the space bar is to scroll on, and not to open the row again. So the row itself is enough.
    const index = control.matches(':focus-visible') ? controlsOf(row).indexOf(control) : -1;
    return { row: row.dataset['row'], index };
  });

  constructor() {
    inject(DestroyRef).onDestroy(this.pageState.keep('rows', () => this.rowsOnShow()));
    const router = inject(Router);
    router.events
      .pipe(
        filter((event) => event instanceof NavigationStart || event instanceof NavigationEnd),
        filter(() => !isQueryRewrite(router.currentNavigation() ?? router.lastSuccessfulNavigation())),
        switchMap((event) =>
          event instanceof NavigationEnd
            ? merge(this.returnToControl(), this.pageState.restoredRows()?.length ? this.holdPlace() : EMPTY)
            : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /**
   * The page or its list takes the focus first. Then the control that led away gets it, unless the user has moved on.
   */
  private returnToControl(): Observable<unknown> {
    const left = this.controlLeft();
    if (!left) return EMPTY;
    const moves$ = merge(...['pointerdown', 'keydown'].map((type) => fromEvent(window, type, { capture: true })));
    return changesWithin(this.main).pipe(
      // What has just been drawn may still be hidden, and then takes no focus.
      delay(0),
      takeWhile(() => {
        const row = this.rows().find(({ dataset }) => dataset['row'] === left.row);
        const isFree = row && document.activeElement?.contains(row);
        return !isFree || !takeFocus(controlsOf(row)[left.index] ?? row);
      }),
      takeUntil(moves$),
    );
  }

  private rows(): HTMLElement[] {
    return Array.from(this.main.querySelectorAll<HTMLElement>('[data-row]'));
  }

  private rowsOnShow(): RowPosition[] | undefined {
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

  /** Holds the row in its place while the page fills up, until the user scrolls, taps or types. */
  private holdPlace(): Observable<unknown> {
    const touches = ['pointerdown', 'wheel', 'keydown'].map((type) => fromEvent(window, type, { capture: true }));
    const takesOver$ = merge(
      // Whoever taps "Try again" still waits for the rows.
      merge(...touches).pipe(filter(() => this.rows().length > 0)),
      fromEvent(this.main, 'input'),
    ).pipe(tap(() => this.pageState.forget()));

    const seen = new Set<string | undefined>();
    return changesWithin(this.main).pipe(
      startWith(undefined),
      map(() => this.returnToRow(seen)),
      distinctUntilChanged(),
      switchMap((row) => {
        if (!row) return NEVER;
        const sizes$ = merge(...this.boxesAround(row).map(observeSize)).pipe(tap(() => this.returnToRow(seen)));
        return merge(sizes$, timer(HELD_FOR_MS).pipe(tap(() => this.pageState.forget())));
      }),
      takeWhile(() => !!this.pageState.restoredRows()),
      takeUntil(takesOver$),
    );
  }

  /** Scrolls to the row and returns it, once it is there. Until then, a list that loads by scrolling is scrolled on. */
  private returnToRow(seen: Set<string | undefined>): HTMLElement | undefined {
    const [first, ...others] = this.pageState.restoredRows() ?? [];
    const rows = this.rows();
    const scroller = rows[0] && scrollParent(rows[0]);
    if (!first || !scroller) return undefined;

    const byId = new Map(rows.map((row) => [row.dataset['row'], row]));
    for (const id of byId.keys()) seen.add(id);
    const place = [first, ...others].find(({ id }) => byId.has(id));
    const row = byId.get(place?.id);
    if (place && row) {
      const shift = row.getBoundingClientRect().top - scroller.getBoundingClientRect().top - place.top;
      if (Math.abs(shift) >= 1) scroller.scrollTop += shift;
    } else if (this.main.querySelector('pv-scroll-loader.bottom') && seen.size < first.index + MORE_ROWS) {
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

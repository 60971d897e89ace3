import { Service } from '@angular/core';
import { debounceDistinct } from '@core/util/streams/debounce-distinct';
import { auditTime, defer, fromEvent, map, merge, share, startWith, type Observable } from 'rxjs';

/** Viewport widths at which layouts change. Keep them in sync with styles/_breakpoints.scss. */
export const BREAKPOINTS = { ExtraSmall: 370, Small: 576, Medium: 768, Large: 992, ExtraLarge: 1200 } as const;

export interface ViewportSize {
  width: number;
  height: number;
}

@Service()
export class BreakpointService {
  private readonly resized$ = merge(fromEvent(window, 'resize'), fromEvent(window, 'orientationchange')).pipe(
    auditTime(20),
    share(),
  );

  size(): Observable<ViewportSize> {
    return this.resized$.pipe(
      startWith(null),
      map(() => ({ width: window.innerWidth, height: window.innerHeight })),
    );
  }

  width(): Observable<number> {
    return this.size().pipe(map(({ width }) => width));
  }

  height(): Observable<number> {
    return this.size().pipe(map(({ height }) => height));
  }

  /**
   * Emits the result of `evaluate` for the window's size, and then each changed result. The first value takes 10 ms. If
   * that is too late, use `matches`.
   */
  is<Result>(evaluate: (size: ViewportSize) => Result): Observable<Result> {
    return this.size().pipe(map(evaluate), debounceDistinct(10));
  }

  /** Emits whether a media query matches, immediately and after each change. */
  matches(query: string): Observable<boolean> {
    return defer(() => {
      const media = window.matchMedia(query);
      return fromEvent(media, 'change').pipe(
        startWith(null),
        map(() => media.matches),
      );
    });
  }
}

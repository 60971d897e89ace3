import { describe, expect, it } from 'vitest';
import {
  hasMorePages,
  changeRows,
  isPageLoading,
  createPageWindow,
  withLoadedPage,
  adjacentPage,
  withFailedPage,
  withRequestedPage,
  windowRows,
  type PageWindow,
  type ScrollPosition,
} from './page-window';

const LAST_PAGE = 3;
const page = (number: number, results = [number * 10, number * 10 + 1]) => ({
  previous: number > 0 ? `/${number - 1}` : null,
  next: number < LAST_PAGE ? `/${number + 1}` : null,
  results,
});
const rows = (window: PageWindow<number>) => windowRows(window, (row) => row);
const scroll = (window: PageWindow<number>, position: ScrollPosition) =>
  withLoadedPage(withRequestedPage(window, position), page(adjacentPage(window, position).page), 2);

describe('page window', () => {
  it('slides to the end of the list and back', () => {
    const atEnd = scroll(scroll(scroll(createPageWindow(page(0)), 'bottom'), 'bottom'), 'bottom');
    expect(rows(atEnd)).toEqual([20, 21, 30, 31]);
    expect(scroll(atEnd, 'bottom')).toBe(atEnd);
    expect(adjacentPage(atEnd, 'top')).toEqual({ page: 1, url: '/1' });

    const atStart = scroll(scroll(atEnd, 'top'), 'top');
    expect(rows(atStart)).toEqual([0, 1, 10, 11]);
    expect([hasMorePages(atStart, 'top'), hasMorePages(atStart, 'bottom')]).toEqual([false, true]);
  });

  it('keeps its rows if a page fails, and ignores a page that loads after a restart', () => {
    const full = scroll(createPageWindow(page(0)), 'bottom');
    const failed = withFailedPage(withRequestedPage(full, 'bottom'));
    expect([rows(failed), isPageLoading(failed)]).toEqual([rows(full), false]);
    expect(rows(withLoadedPage(failed, page(2), 2))).toEqual([10, 11, 20, 21]);
    expect(rows(withLoadedPage(createPageWindow(page(0)), page(2), 2))).toEqual([0, 1]);
  });

  it('lists a row only once if it has moved to the next page, and removes it from both pages', () => {
    const window = withLoadedPage(withRequestedPage(createPageWindow(page(0)), 'bottom'), page(1, [1, 10]), 2);
    expect(rows(window)).toEqual([0, 1, 10]);
    expect(rows(changeRows(window, (held) => held.filter((row) => row !== 1)))).toEqual([0, 10]);
  });
});

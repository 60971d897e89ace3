import { Component, computed, input, signal } from '@angular/core';
import {
  changeRows,
  createPageWindow,
  withLoadedPage,
  adjacentPage,
  withFailedPage,
  withRequestedPage,
  windowRows,
  type ScrollPosition,
} from '@core/data/paging/page-window';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { beforeEach, describe, expect, it } from 'vitest';
import { AutoScrollBottomComponent } from './auto-scroll-bottom/auto-scroll-bottom.component';
import { PageWindowComponent } from './page-window.component';
import { ScrollLoaderComponent } from './scroll-loader/scroll-loader.component';

// Disables the browser's scroll anchoring, as in Safari.
const STYLES = `
  .box { display: block; height: 200px; overflow: auto; }
  li { height: 50px; overflow-anchor: none; }
  ul { margin: 0; overflow-anchor: none; }
`;
const range = (from: number, length: number) => Array.from({ length }, (_, index) => from + index);
const page = (number: number) => ({ previous: null, next: 'more', results: range(number * 10, 10) });
const waitForFrames = async () => {
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
};
/** Waits until a scroll can retry a failed page. */
const waitForRetryDelay = () => new Promise((resolve) => setTimeout(resolve, 600));

@Component({
  imports: [PageWindowComponent],
  template: `
    <div class="box">
      <pv-page-window [pageWindow]="window()" (scrolledTo)="requestPage($event)">
        <ul>
          @for (row of rows(); track row) {
            <li [id]="'row' + row"></li>
          }
        </ul>
      </pv-page-window>
    </div>
  `,
  styles: STYLES,
})
class LongListComponent {
  readonly window = signal(createPageWindow(page(0)));
  readonly rows = computed(() => windowRows(this.window(), (row) => row));
  readonly requestedPages: number[] = [];

  requestPage(position: ScrollPosition) {
    this.requestedPages.push(adjacentPage(this.window(), position).page);
    this.window.update((window) => withRequestedPage(window, position));
  }
}

@Component({
  imports: [AutoScrollBottomComponent],
  template: `
    <pv-auto-scroll-bottom style="height: 200px" [items]="rows()">
      <ul>
        @for (row of rows(); track row) {
          <li></li>
        }
      </ul>
    </pv-auto-scroll-bottom>
  `,
  styles: STYLES,
})
class ConversationComponent {
  readonly rows = input.required<number[]>();
}

/** A row of cards, each 50 px wide, far down a page. Removing its placeholders after loading may scroll the row. */
@Component({
  imports: [ScrollLoaderComponent],
  template: `
    <div class="box">
      <div style="height: 400px"></div>
      <div class="shelf" style="display: flex; width: 500px; height: 100px; overflow-x: auto" [dir]="dir()">
        <div style="flex: none" [style.width.px]="cards() * 50"></div>
        <pv-scroll-loader position="end" [rows]="cards()" [loading]="loading()" (loadMore)="requestPage()" />
        @if (loading()) {
          <div style="flex: none; width: 1000px"></div>
        }
      </div>
    </div>
  `,
  styles: STYLES,
})
class ShelfComponent {
  readonly dir = input.required<'ltr' | 'rtl'>();
  readonly cards = signal(2);
  readonly loading = signal(false);
  requestedPages = 0;

  requestPage() {
    this.requestedPages++;
    this.loading.set(true);
  }

  finishLoading(added: number) {
    this.loading.set(false);
    this.cards.update((cards) => cards + added);
  }
}

describe('scrolling lists', () => {
  beforeEach(() => void setUpStore());

  it('load pages above and below without moving the visible rows', async () => {
    const { instance, find, update } = await render(LongListComponent);
    const scrollAndLoad = async (scrollTop: number, number: number, row: string) => {
      find('.box').scrollTop = scrollTop;
      await expect.poll(() => instance.requestedPages.at(-1)).toBe(number);
      const { top } = find(row).getBoundingClientRect();
      instance.window.update((window) => withLoadedPage(window, page(number), 2));
      await update();
      expect(find(row).getBoundingClientRect().top).toBe(top);
    };

    await scrollAndLoad(9999, 1, '#row9');
    await scrollAndLoad(9999, 2, '#row19');
    await scrollAndLoad(0, 0, '#row10');
    await waitForFrames();
    expect(instance.requestedPages).toEqual([1, 2, 0]);
  });

  it('offer a retry for a failed page, and retry it automatically only when the user scrolls', async () => {
    const { instance, find, update } = await render(LongListComponent);
    find('.box').scrollTop = 9999;
    await expect.poll(() => instance.requestedPages).toEqual([1]);
    instance.window.update(withFailedPage);
    await waitForRetryDelay();
    instance.window.update((window) => changeRows(window, (rows) => [...rows]));
    await update();
    await waitForFrames();
    expect(instance.requestedPages).toEqual([1]);

    find('.box').scrollTop -= 5;
    await expect.poll(() => instance.requestedPages).toEqual([1, 1]);
    instance.window.update(withFailedPage);
    await update();
    find('pv-scroll-loader button').click();
    expect(instance.requestedPages).toEqual([1, 1, 1]);
    instance.window.update((window) => withLoadedPage(window, page(1), 2));
    await update();
    expect(document.querySelector('pv-scroll-loader button')).toBeNull();
  });

  it('show new messages of a conversation, unless the user has scrolled up', async () => {
    const { find, update } = await render(ConversationComponent, { rows: range(10, 20) });
    const scroller = find('.scroller');
    expect(scroller.scrollTop).toBe(800);
    await update({ rows: range(10, 25) });
    expect(scroller.scrollTop).toBe(1050);

    // Waits before and after the scroll, so that no size changes in the same frame. Otherwise, the browser may report
    // the size change first, unlike when a user scrolls.
    await waitForFrames();
    scroller.scrollTop = 0;
    await waitForFrames();
    await update({ rows: range(0, 40) });
    await waitForFrames();
    expect(scroller.scrollTop).toBe(500);

    find('.to-bottom--shown').click();
    expect(scroller.scrollTop).toBe(1800);
  });

  it.each(['ltr', 'rtl'] as const)(
    'load a row of cards when it becomes visible, and more cards at its end: %s',
    async (dir) => {
      const { instance, find } = await render(ShelfComponent, { dir });
      const expectRequests = async (times: number) => {
        await expect.poll(() => instance.requestedPages).toBe(times);
        await waitForFrames();
        expect(instance.requestedPages).toBe(times);
      };
      await expectRequests(0);
      find('.box').scrollTop = 9999;
      await expectRequests(1);
      instance.finishLoading(2);
      await expectRequests(2);
      instance.finishLoading(40);
      await expectRequests(2);

      const toEnd = () => find('.shelf').scrollTo({ left: dir === 'rtl' ? -9999 : 9999 });
      toEnd();
      await expectRequests(3);
      toEnd();
      await waitForFrames();
      instance.finishLoading(0);
      await expectRequests(3);
      await waitForRetryDelay();
      find('.box').scrollTop -= 5;
      await expectRequests(4);
    },
  );
});

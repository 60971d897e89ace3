import { Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MasonryDirective } from '@shared/masonry/masonry.directive';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { debounceTime, fromEvent, map, take } from 'rxjs';
import type { TweetPageDirection, TwitterStatus } from '../../data/social-media.model';
import { TweetComponent } from '../tweet/tweet.component';

const SCROLL_END_MS = 150;

@Component({
  selector: 'pv-tweet-list',
  imports: [MasonryDirective, ScrollLoaderComponent, TweetComponent],
  template: `
    <pv-scroll-loader
      position="top"
      [rows]="recheckTrigger()"
      [loading]="pendingDirection() === 'previous'"
      [failed]="failedDirection() === 'previous'"
      (loadMore)="loadMoreIfScrolled('previous')"
    />
    <ul [pvMasonry]="tweets()">
      @for (tweet of tweets(); track tweet) {
        <li class="pv-card pv-card--padded"><pv-tweet [status]="tweet" /></li>
      }
    </ul>
    @if (allowScrollBottom()) {
      <pv-scroll-loader
        [rows]="recheckTrigger()"
        [loading]="pendingDirection() === 'next'"
        [failed]="failedDirection() === 'next'"
        (loadMore)="loadMoreIfScrolled('next')"
      />
    }
  `,
  styleUrl: './tweet-list.component.scss',
  host: { '(wheel)': 'loadMoreIfTooShortToScroll()', '(touchmove)': 'loadMoreIfTooShortToScroll()' },
})
export class TweetListComponent {
  readonly tweets = input.required<readonly TwitterStatus[]>();
  readonly allowScrollBottom = input.required<boolean>();
  /** The direction in which more tweets are loading. */
  readonly pendingDirection = input<TweetPageDirection>();
  readonly failedDirection = input<TweetPageDirection>();
  /** Emits only after the user has scrolled, or has tried to scroll a list that is too short to scroll. */
  readonly loadMore = output<TweetPageDirection>();

  private readonly host = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly scrolled = toSignal(
    fromEvent(this.host, 'scroll').pipe(
      debounceTime(SCROLL_END_MS),
      take(1),
      map(() => true),
    ),
  );
  protected readonly recheckTrigger = computed(() => [this.tweets(), this.scrolled()]);

  /** Loads older tweets if the user tries to scroll a list that is too short to scroll. */
  protected loadMoreIfTooShortToScroll(): void {
    const { scrollHeight, clientHeight } = this.host;
    if (scrollHeight <= clientHeight && this.allowScrollBottom() && !this.pendingDirection())
      this.loadMore.emit('next');
  }

  protected loadMoreIfScrolled(direction: TweetPageDirection): void {
    if (this.scrolled()) this.loadMore.emit(direction);
  }
}

import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { VideoComponent } from '@features/media/video/ui/video/video.component';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { PersonPopoverDirective } from '@shared/person-popover/person-popover.directive';
import { DateRelativePipe } from '@shared/pipes/date-relative.pipe';
import { ImageDimensionsPipe } from '@shared/pipes/image-dimensions.pipe';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { of, timer } from 'rxjs';
import type { FeedComment, FeedModuleSettings, FeedPost } from '../../data/feed-post.model';
import { allowedPostElements } from '../allowed-post-elements';
import { CommentComponent } from '../comment/comment.component';
import { isSelectingText } from '../is-selecting-text';

const COMMENT_LIMIT = 2;
const DOUBLE_CLICK_MS = 300;

/**
 * A post with its comments: all comments on the post page, but only the first few in the list. Projected content, such
 * as a field for a new comment, appears below the comments.
 */
@Component({
  selector: 'pv-activity-feed-post',
  imports: [
    CommentComponent,
    CompileHtmlDirective,
    DateRelativePipe,
    ImageDimensionsPipe,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    PersonIconComponent,
    PersonNameComponent,
    PersonPopoverDirective,
    TranslatePipe,
    UnlessBrokenPipe,
    VideoComponent,
  ],
  templateUrl: './post.component.html',
  styleUrl: './post.component.scss',
  host: { class: 'pv-card', role: 'article', '[class.in-list]': '!isPostPage()' },
})
export class PostComponent {
  private readonly destroyRef = inject(DestroyRef);

  readonly post = input.required<FeedPost>();
  readonly module = input<FeedModuleSettings>();
  readonly viewerId = input<number>();
  readonly isPostPage = input(false);
  readonly replyingToComment = input<FeedComment>();
  readonly likeBusy = input(false);
  /** Comment ids. */
  readonly likesInProgress = input<readonly number[]>([]);
  readonly repliesInProgress = input<readonly number[]>([]);

  readonly postClick = output();
  readonly likeToggle = output();
  readonly commentOnPostClick = output();
  readonly moreClick = output<Event>();
  readonly photoClick = output<string>();
  readonly commentLikeToggle = output<FeedComment>();
  readonly commentReplyClick = output<FeedComment>();
  readonly commentClick = output<{ comment: FeedComment; event: Event }>();

  protected readonly allowedElements = allowedPostElements();
  protected readonly liked = computed(() => this.post().likes.some((id) => id === this.viewerId()));
  protected readonly comments = computed(() => this.post().comments ?? []);
  protected readonly topLevelComments = computed(() => this.comments().filter(({ parent_comment }) => !parent_comment));

  protected readonly threads = computed(() =>
    this.isPostPage()
      ? this.topLevelComments().map((comment) => ({ comment, replies: this.getReplies(comment) }))
      : this.topLevelComments()
          .slice(0, COMMENT_LIMIT)
          .map((comment) => ({ comment, replies: [] })),
  );

  protected onBodyClick(event: Event): void {
    const target = event.target as Element;
    if (isSelectingText() || target.closest('a, pv-open-module')) return;
    // Waits for a possible double-click with the mouse, which selects a word instead.
    const maySelect = (event as PointerEvent).pointerType === 'mouse' && target.closest('.post__text');
    (maySelect ? timer(DOUBLE_CLICK_MS) : of(0)).pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      if (!isSelectingText()) this.postClick.emit();
    });
  }

  protected onCommentClick(comment: FeedComment, event: Event): void {
    if (this.isPostPage()) this.commentClick.emit({ comment, event });
    else this.postClick.emit();
  }

  private getReplies({ id }: FeedComment): FeedComment[] {
    return this.comments().filter(({ parent_comment }) => parent_comment === id);
  }
}

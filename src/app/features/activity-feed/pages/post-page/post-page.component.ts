import { Component, computed, effect, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { parseId } from '@core/api/http/api-path';
import { fullName } from '@core/people/full-name';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { PageComponent } from '@shared/page/page.component';
import { ActivityFeedPostPageActions } from '../../data/activity-feed.actions';
import { threadIdOf } from '../../data/comment-drafts';
import type { FeedComment } from '../../data/feed-post.model';
import { NewCommentComponent } from '../../ui/new-comment/new-comment.component';
import { PostComponent } from '../../ui/post/post.component';
import { FeedPage } from '../feed-page';

@Component({
  selector: 'pv-activity-feed-post-page',
  imports: [IonContent, LoadingSpinnerComponent, NewCommentComponent, PageComponent, PostComponent, TranslatePipe],
  templateUrl: './post-page.component.html',
  styleUrl: './post-page.component.scss',
})
export class ActivityFeedPostPageComponent extends FeedPage {
  private readonly field = viewChild(NewCommentComponent);
  protected readonly view = toSignal(this.feed.getPostPageView(), { requireSync: true });
  protected readonly threadIdOf = threadIdOf;
  private readonly ids = onPage(
    (params) => ({ moduleId: parseId(params.get('moduleId')) ?? NaN, postId: parseId(params.get('postId')) ?? NaN }),
    {
      enter: (ids) => this.feed.dispatch(ActivityFeedPostPageActions.enterPage(ids)),
      leave: () => this.feed.dispatch(ActivityFeedPostPageActions.leavePage()),
    },
  );
  protected readonly moduleId = computed(() => this.ids().moduleId);

  constructor() {
    super();
    const postId = computed(() => this.view().post?.id);
    effect(() => {
      if (postId() !== undefined) untracked(() => this.resumeReply());
    });
  }

  protected toggleCommentLike(comment: FeedComment): void {
    if (this.person()) this.feed.dispatch(ActivityFeedPostPageActions.toggleCommentLike({ comment }));
    else void this.loginPrompt.showPrompt('ACTIVITY_FEED_LOGIN_PROMPT_COMMENT_LIKE');
  }

  /** Opens the field for a reply to `comment` or, without `comment`, for a comment on the post. */
  protected openCommentField(comment?: FeedComment): void {
    const { post, replyingToId } = this.view();
    if (this.person() && post) {
      this.drafts.moveText(threadIdOf(post.id, replyingToId), threadIdOf(post.id, comment?.id));
      this.feed.dispatch(ActivityFeedPostPageActions.replyCommentClick({ comment }));
    } else void this.loginPrompt.showPrompt('ACTIVITY_FEED_LOGIN_PROMPT_COMMENT_REPLY');
    this.field()?.focus();
  }

  /** Reopens the field for a reply that was begun on an earlier visit, or that the server has rejected. */
  private resumeReply(): void {
    const { post } = this.view();
    const comment = post?.comments?.find(({ id }) => this.drafts.textOf(threadIdOf(post.id, id)));
    if (post && comment && !this.drafts.textOf(post.id))
      this.feed.dispatch(ActivityFeedPostPageActions.replyCommentClick({ comment }));
  }

  protected commentClick(tap: { comment: FeedComment; event: Event }): void {
    this.feed.dispatch(ActivityFeedPostPageActions.commentClick(tap));
  }

  protected photoClick(imageUrl: string): void {
    this.feed.dispatch(ActivityFeedPostPageActions.clickImage({ imageUrl }));
  }

  protected getReplyingToName({ author }: FeedComment): string {
    return `${fullName(author)}:`;
  }
}

import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { ActivityFeedFacadeService } from '../data/activity-feed-facade.service';
import { ActivityFeedActions } from '../data/activity-feed.actions';
import { injectCommentDrafts, type ThreadId } from '../data/comment-drafts';
import type { FeedComment, FeedPost } from '../data/feed-post.model';

/** The base class of the list page and the post page, with the actions on a post. */
export abstract class FeedPage {
  protected abstract readonly moduleId: Signal<number>;
  protected readonly drafts = injectCommentDrafts();
  protected readonly feed = inject(ActivityFeedFacadeService);
  protected readonly loginPrompt = inject(LoginPromptService);
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly pendingWrites = toSignal(this.feed.getPendingWrites(), { requireSync: true });

  protected toggleLike(post: FeedPost, returnUrl?: string): void {
    if (this.person()) this.feed.dispatch(ActivityFeedActions.togglePostLike({ post }));
    else void this.loginPrompt.showPrompt('ACTIVITY_FEED_LOGIN_PROMPT_POST_LIKE', returnUrl);
  }

  protected openMenu(post: FeedPost, event: Event): void {
    this.feed.dispatch(ActivityFeedActions.openActionMenu({ post, event }));
  }

  protected submitComment(post: FeedPost, thread: ThreadId = post.id, parentComment?: FeedComment): void {
    const { id: postId, comments = [] } = post;
    const parentId = parentComment?.id;
    const target = { moduleId: this.moduleId(), author: (parentComment ?? post).author };
    for (const comment of this.drafts.startSending(thread, Math.max(0, ...comments.map(({ id }) => id))))
      this.feed.dispatch(ActivityFeedActions.submitComment({ postId, thread, comment, parentId, target }));
  }
}

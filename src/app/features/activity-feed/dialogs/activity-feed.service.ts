import { inject, Service } from '@angular/core';
import { injectText } from '@core/app/i18n/text';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { PopoverMenuService } from '@shared/popover-menu/popover-menu.service';
import { ActivityFeedFacadeService } from '../data/activity-feed-facade.service';
import { ActivityFeedActions, ActivityFeedPostPageActions, type NewPostOptions } from '../data/activity-feed.actions';
import type { FeedComment, FeedPost } from '../data/feed-post.model';

/**
 * The feed's dialogs and menus. A tap outside a post dialog doesn't close the dialog, because the user may be writing.
 */
@Service()
export class ActivityFeedService {
  private readonly feed = inject(ActivityFeedFacadeService);
  private readonly menus = inject(PopoverMenuService);
  private readonly overlays = inject(OverlayService);
  private readonly text = injectText();

  showNewPostModal(
    appUrl: string,
    moduleId: number,
    { initialText, addImage = false, addVideo = false }: NewPostOptions,
  ) {
    return this.overlays.openModal({
      component: () => import('./post-modal/post-modal.component').then((m) => m.PostModalComponent),
      inputs: {
        appUrl,
        moduleId,
        initialText: initialText ? this.text(initialText) : '',
        uploadImageOnLoad: addImage,
        uploadVideoOnLoad: addVideo,
      },
      label: 'ACTIVITY_FEED_POST_MODAL_TITLE',
      backdropDismiss: false,
    });
  }

  showEditPostModal(moduleId: number, post: FeedPost) {
    return this.overlays.openModal({
      component: () => import('./edit-post-modal.component').then((m) => m.EditPostModalComponent),
      inputs: { moduleId, post },
      label: 'ACTIVITY_FEED_EDIT_POST_MODAL_TITLE',
      backdropDismiss: false,
    });
  }

  openReportMenu() {
    return this.overlays.openModal({
      component: () => import('./report-menu/report-menu.component').then((m) => m.ReportMenuComponent),
      label: 'ACTIVITY_FEED_REPORT_MENU_TITLE',
      cssClass: ['pv-modal-fit', 'custom-bottom-sheet'],
    });
  }

  openPostActionMenu(event: Event, post: FeedPost, own: boolean, signedIn: boolean): void {
    const postId = post.id;
    const authorId = post.author?.id;
    const items = [
      {
        label: 'ACTIVITY_FEED_ACTION_MENU_EDIT_TITLE',
        icon: 'edit',
        hidden: !own,
        action: () => this.feed.dispatch(ActivityFeedActions.openEditPostModal({ post })),
      },
      {
        label: 'ACTIVITY_FEED_ACTION_MENU_DELETE_TITLE',
        icon: 'delete',
        hidden: !own,
        action: () => this.feed.dispatch(ActivityFeedActions.deletePost({ postId })),
      },
      {
        label: 'ACTIVITY_FEED_ACTION_MENU_REPORT_TITLE',
        icon: 'flag',
        hidden: own,
        action: () => this.feed.dispatch(ActivityFeedActions.openReportPostMenu({ postId })),
      },
      {
        label: 'ACTIVITY_FEED_ACTION_MENU_HIDE_TITLE',
        icon: 'visibility_off',
        hidden: own || !signedIn || !authorId,
        action: () => authorId && this.feed.dispatch(ActivityFeedActions.hideAuthorPosts({ authorId })),
      },
    ];
    this.menus.openMenu({ event, items });
  }

  /** Call only for the user's own comments. */
  openCommentActionMenu(event: Event, comment: FeedComment): void {
    const action = () => this.feed.dispatch(ActivityFeedPostPageActions.deleteComment({ comment }));
    this.menus.openMenu({
      event,
      items: [{ label: 'ACTIVITY_FEED_COMMENT_ACTION_MENU_DELETE_TITLE', icon: 'delete', action }],
    });
  }
}

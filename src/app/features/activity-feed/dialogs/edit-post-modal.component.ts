import { Component, input } from '@angular/core';
import { ActivityFeedEditPostModalActions, type Submission } from '../data/activity-feed.actions';
import type { FeedPost } from '../data/feed-post.model';
import { PostEditorComponent } from './post-editor/post-editor.component';

@Component({
  selector: 'pv-activity-feed-edit-post-modal',
  imports: [PostEditorComponent],
  template: `
    <pv-activity-feed-post-editor
      heading="ACTIVITY_FEED_EDIT_POST_MODAL_TITLE"
      cancelLabel="ACTIVITY_FEED_EDIT_POST_MODAL_CANCEL"
      submitLabel="ACTIVITY_FEED_EDIT_POST_MODAL_SAVE"
      [record]="post().id"
      [initialHtml]="post().text || ''"
      [submitAction]="submitAction"
    />
  `,
})
export class EditPostModalComponent {
  readonly moduleId = input.required<number>();
  readonly post = input.required<FeedPost>();

  protected readonly submitAction = (text: string, submission: Submission) =>
    ActivityFeedEditPostModalActions.submit({ ...submission, moduleId: this.moduleId(), postId: this.post().id, text });
}

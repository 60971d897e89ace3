import { Component, inject, input } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { map } from 'rxjs';
import { ActivityFeedApiService } from '../data/activity-feed-api.service';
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
      [draftId]="post().id"
      [initialHtml]="post().text || ''"
      [createSubmitAction]="createSubmitAction"
      [refetchHtml]="refetchHtml"
    />
  `,
})
export class EditPostModalComponent {
  readonly moduleId = input.required<number>();
  readonly post = input.required<FeedPost>();

  private readonly api = inject(ActivityFeedApiService);
  private readonly appName = injectAppName();

  protected readonly refetchHtml = () =>
    this.api.getPost(this.appName(), this.post().id, this.moduleId()).pipe(map(({ text }) => text || ''));

  protected readonly createSubmitAction = (text: string, submission: Submission) =>
    ActivityFeedEditPostModalActions.submit({ ...submission, moduleId: this.moduleId(), postId: this.post().id, text });
}

import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import { modulePath } from '@core/api/http/module-path';
import { map, type Observable } from 'rxjs';
import type { CreatedComment, FeedComment, FeedModuleSettings, FeedPost, NewFeedPost } from './feed-post.model';
import type { ReportReason } from './report-reason.wire';

@Service()
export class ActivityFeedApiService {
  private readonly api = inject(ApiClient);

  getPaginatedPosts(appName: string, moduleId: number, offset: number, limit: number): Observable<TablePage<FeedPost>> {
    return this.api.get(appName, apiPath`/feedposts/table/`, { module__module: moduleId, offset, limit });
  }

  getFeedModule(appName: string, moduleId: number): Observable<FeedModuleSettings> {
    return this.api.get(appName, modulePath('feed', moduleId));
  }

  getPost(appName: string, postId: number, moduleId: number): Observable<FeedPost> {
    return this.api.get(appName, apiPath`/modules/${moduleId}/feed/posts/${postId}/`);
  }

  submitPost(appName: string, module: number, post: NewFeedPost): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedposts/`, { ...post, module }, { module });
  }

  editPost(appName: string, module: number, postId: number, changes: Pick<NewFeedPost, 'text'>): Observable<unknown> {
    return this.api.patch(
      appName,
      apiPath`/modules/${module}/feed/posts/${postId}/`,
      { ...changes, module },
      { module },
    );
  }

  deletePost(appName: string, postId: number): Observable<unknown> {
    return this.api.delete(appName, apiPath`/feedposts/${postId}/`);
  }

  likePost(appName: string, postId: number): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedposts/${postId}/like/`);
  }

  unlikePost(appName: string, postId: number): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedposts/${postId}/unlike/`);
  }

  likeComment(appName: string, commentId: number): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedpostcomments/${commentId}/like/`);
  }

  unlikeComment(appName: string, commentId: number): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedpostcomments/${commentId}/unlike/`);
  }

  postComment(appName: string, postId: number, text: string): Observable<FeedComment> {
    return this.api
      .post<CreatedComment>(appName, apiPath`/feedpostcomments/`, { feed_post: postId, text })
      .pipe(map(toComment));
  }

  replyToComment(
    appName: string,
    commentId: number,
    text: string,
    author: number,
    postId: number,
  ): Observable<FeedComment> {
    return this.api
      .post<CreatedComment>(appName, apiPath`/feedpostcomments/${commentId}/reply/`, {
        text,
        author,
        feed_post: postId,
      })
      .pipe(map(toComment));
  }

  deleteComment(appName: string, commentId: number): Observable<unknown> {
    return this.api.delete(appName, apiPath`/feedpostcomments/${commentId}/`);
  }

  reportPost(appName: string, postId: number, reason: ReportReason): Observable<unknown> {
    return this.api.post(appName, apiPath`/feedposts/${postId}/flag-post/`, { reason });
  }

  /**
   * Replaces the server's list of hidden authors, so `hiddenAuthorIds` must contain all authors who are hidden already.
   */
  hidePostsFromAuthor(appName: string, authorId: number, hiddenAuthorIds: number[]): Observable<unknown> {
    return this.api.patch(appName, apiPath`/edit-profile/`, { mute_feedposts_from: [...hiddenAuthorIds, authorId] });
  }
}

function toComment({ author_inline, parent_comment = null, ...comment }: CreatedComment): FeedComment {
  return { ...comment, author: author_inline, parent_comment };
}

import type { TablePage } from '@core/api/http/api.model';
import type { OutgoingMessage } from '@core/data/drafts/outgoing-message';
import type { ScrollPosition } from '@core/data/paging/page-window';
import type { PersonInline } from '@core/people/person-inline.model';
import { createActionGroup, emptyProps, props } from '@ngrx/store';
import type { ThreadId } from './comment-drafts';
import type { FeedComment, FeedModuleSettings, FeedPost, NewFeedPost } from './feed-post.model';
import type { ReportReason } from './report-reason.wire';

export interface NewPostOptions {
  /** A translation key. */
  initialText?: string;
  addImage?: boolean;
  addVideo?: boolean;
}

/** Identifies a sent post, so that a dialog reacts only to the response to its own post. */
export interface Submission {
  submissionId: string;
}

/**
 * Data for the notification that a comment wasn't sent: the feed's module, and the author of the post or comment to
 * which the user replied.
 */
export interface CommentTarget {
  moduleId: number;
  author: PersonInline | null;
}

interface Like {
  userId: number;
  liked: boolean;
}

export const ActivityFeedListActions = createActionGroup({
  source: 'Activity Feed List',
  events: {
    'Enter Page': props<{ moduleId: number; first?: number }>(),
    'Leave Page': emptyProps(),
    /** If `parentId` is set, the field for a reply to that comment opens. */
    'Click Post': props<{ moduleId: number; postId: number; parentId?: number }>(),
    'Start New Post': props<{ moduleId: number } & NewPostOptions>(),
    'Click Login To Post': emptyProps(),
    'Scroll To': props<{ position: ScrollPosition }>(),
    'Realtime Post Creation': props<{ postId: number }>(),
    'View New Posts': emptyProps(),
  },
});

/** Actions on posts, both in the list and on the post page. */
export const ActivityFeedActions = createActionGroup({
  source: 'Activity Feed',
  events: {
    'Toggle Post Like': props<{ post: FeedPost }>(),
    'Open Action Menu': props<{ post: FeedPost; event: Event }>(),
    'Open Report Post Menu': props<{ postId: number }>(),
    'Open Edit Post Modal': props<{ post: FeedPost }>(),
    'Delete Post': props<{ postId: number }>(),
    'Hide Author Posts': props<{ authorId: number }>(),
    'Report Post Action': props<{ postId: number; action: ReportReason }>(),
    /** `parentId` is set for a reply to a comment. */
    'Submit Comment': props<{
      postId: number;
      thread: ThreadId;
      comment: OutgoingMessage;
      parentId?: number;
      target: CommentTarget;
    }>(),
    'Realtime Post Update': props<{ postId: number; likes?: number[]; text?: string | null }>(),
    'Realtime Post Deletion': props<{ postId: number }>(),
  },
});

export const ActivityFeedPostPageActions = createActionGroup({
  source: 'Activity Feed Post Page',
  events: {
    'Enter Page': props<{ moduleId: number; postId: number }>(),
    'Leave Page': emptyProps(),
    'Toggle Comment Like': props<{ comment: FeedComment }>(),
    'Comment Click': props<{ comment: FeedComment; event: Event }>(),
    'Reply Comment Click': props<{ comment?: FeedComment }>(),
    'Click Image': props<{ imageUrl: string }>(),
    'Delete Comment': props<{ comment: FeedComment }>(),
    'Realtime Comment Update': props<{ commentId: number; likes: number[] }>(),
  },
});

export const ActivityFeedPostModalActions = createActionGroup({
  source: 'Activity Feed Post Modal',
  events: { Submit: props<Submission & { moduleId: number; post: NewFeedPost }>() },
});

export const ActivityFeedEditPostModalActions = createActionGroup({
  source: 'Activity Feed Edit Post Modal',
  events: { Submit: props<Submission & { moduleId: number; postId: number; text: string }>() },
});

export const ActivityFeedApiActions = createActionGroup({
  source: 'Activity Feed Api',
  events: {
    'Get Activity Feed Page Data Success': props<{
      module: FeedModuleSettings;
      /** `posts` is the page at which the list opens, and `first` is the index of that page. */
      posts: TablePage<FeedPost>;
      first: number;
      newestPost: FeedPost | undefined;
    }>(),
    'Get Activity Feed Page Data Failure': props<{ error: unknown }>(),
    /** `isStart`: the feed has no posts that are newer than `posts`. `isEnd`: the feed has no older posts. */
    'Refresh Posts Success': props<{ posts: FeedPost[]; isStart: boolean; isEnd: boolean }>(),
    'Fetch Pagination Success': props<{ paginatedResponse: TablePage<FeedPost> }>(),
    'Fetch Shifted Pages Success': props<{ first: number; pages: [TablePage<FeedPost>, TablePage<FeedPost>] }>(),
    'Fetch Pagination Failure': props<{ error: unknown }>(),
    'Fetch Post Page Success': props<{ post: FeedPost; module: FeedModuleSettings }>(),
    'Fetch Post Page Failure': props<{ error: unknown }>(),
    'Submit Post Success': props<Submission>(),
    'Submit Post Failure': props<Submission>(),
    'Edit Post Success': props<Submission & { postId: number; text: string }>(),
    'Edit Post Failure': props<Submission>(),
    'Delete Post Success': props<{ postId: number }>(),
    'Post Toggle Like Success': props<Like & { postId: number }>(),
    'Post Toggle Like Failure': props<{ postId: number }>(),
    'Comment Toggle Like Success': props<Like & { commentId: number }>(),
    'Comment Toggle Like Failure': props<{ commentId: number }>(),
    'Submit Comment Success': props<{ postId: number; comment: FeedComment; parentId?: number }>(),
    'Submit Comment Failure': props<{ parentId?: number }>(),
    'Delete Comment Success': props<{ commentId: number }>(),
    'Hide Author Posts Success': props<{ authorId: number }>(),
  },
});

import type { ModerationModel, WireValue } from '@core/api/models/api-models';
import type { PersonInline } from '@core/people/person-inline.model';

interface Contribution {
  id: number;
  /** `null` if the author has been deleted. */
  author: PersonInline | null;
  /** An attendee's HTML, which must be sanitised before it is shown. */
  text: string;
  /** Person ids. */
  likes: number[];
  created: string;
  moderation: WireValue<typeof ModerationModel.ModerationEnum>;
}

export interface FeedComment extends Contribution {
  /** Set on a reply. */
  parent_comment: number | null;
}

export interface FeedPost extends Omit<Contribution, 'text'> {
  /** An attendee's HTML, which must be sanitised. May be `null` if the post has only a photo or a video. */
  text: string | null;
  photo?: string | null;
  video?: number | null;
  /** Includes replies to comments. */
  comments?: FeedComment[];
}

export interface NewFeedPost extends Pick<FeedPost, 'photo' | 'video'> {
  text: string;
}

export interface FeedModuleSettings {
  moderated: boolean;
  comments_moderated: boolean;
}

/** The response to a new comment or reply. Its author is in `author_inline`, not in `author`. */
export interface CreatedComment extends Omit<Contribution, 'author'> {
  author_inline: PersonInline | null;
  parent_comment?: number | null;
}

/** A realtime message about a post. Its author is in `author_inlined`. Any field may be missing. */
export interface PostMessage extends Partial<Pick<FeedPost, 'id' | 'likes' | 'text'>> {
  author_inlined?: PersonInline | null;
}

export interface CommentMessage extends Partial<Pick<FeedComment, 'id' | 'likes'>> {
  feed_post?: number;
}

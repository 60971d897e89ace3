import type {
  FeedComment,
  FeedModuleSettings,
  FeedPost,
  PostMessage,
} from '@features/activity-feed/data/feed-post.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { inlinePerson, personById } from '../../platform/people';
import { pictures } from '../../platform/pictures';
import { cycle, seededRandom } from '../../platform/random';
import { ANSWERS, POSTS, REMARKS, TOPICS, type CommentSeed, type PostSeed } from './posts';

export interface StoredPost extends FeedPost {
  module: number;
  comments: FeedComment[];
}

export const feedSettingsOf = eventState((): FeedModuleSettings => ({ moderated: false, comments_moderated: false }));

export const reportedPostsOf = eventState((): { post: number; reason: string }[] => []);

/** Newest first. The newest seeded post has id 1, the next has id 2, and so on. */
export const feedPostsOf = eventState((event) =>
  Array.from({ length: event.isLarge ? 3000 : 50 }, (_, index) =>
    seedPost(event, index + 1, POSTS[index] ?? generatePostSeed(index)),
  ),
);

/** Returns a new record with the fields that posts and comments have in common. */
export function newPostOrComment(event: SandboxEvent, authorId: number, text: string, id = event.nextId()) {
  const author = inlinePerson(personById(event, authorId));
  return { id, author, text, likes: [] as number[], created: event.now(), moderation: 'accepted' as const };
}

export function newPost(event: SandboxEvent, authorId: number, text: string): StoredPost {
  return { ...newPostOrComment(event, authorId, text), module: MODULE_IDS.feed, comments: [] };
}

export function publishPost(event: SandboxEvent, action: 'create' | 'update' | 'delete', post: StoredPost): void {
  const { id, likes, text, author, moderation } = post;
  if (moderation === 'accepted')
    event.publish(`feedpost.${action}`, { id, likes, text, author_inlined: author } satisfies PostMessage);
}

/** Until a post or comment is accepted by a moderator, only its author can see it. */
export function isVisibleTo(viewerId: number | undefined, { moderation, author }: FeedPost | FeedComment): boolean {
  return moderation === 'accepted' || (!!author && author.id === viewerId);
}

export function setLike(record: FeedPost | FeedComment, personId: number, liked: boolean): void {
  record.likes = [...record.likes.filter((id) => id !== personId), ...(liked ? [personId] : [])];
}

function generatePostSeed(index: number): PostSeed {
  const random = seededRandom(`feed-${index}`);
  return {
    author: random.between(4, 120),
    text: `<p>${cycle(REMARKS, index)(cycle(TOPICS, index))}</p>`,
    photo: index % 5 === 0,
    comments: ANSWERS.filter(() => random.chance(0.3)).map((text) => [random.between(4, 120), text]),
  };
}

function seedPost(
  event: SandboxEvent,
  id: number,
  { author, text, photo, video, comments = [] }: PostSeed,
): StoredPost {
  const random = seededRandom(`likes-${id}`);
  const minutesAgo = event.isLarge ? id : id * (12 + Math.min(id, 15));
  const likes = (maximum: number) => Array.from({ length: random.between(1, maximum) }, (_, index) => 40 + index);
  let lastCommentId = id * 20;

  const seedComments = (seeds: CommentSeed[], parent_comment: number | null): FeedComment[] =>
    seeds.flatMap(([commenter, commentText, replies = []], index) => {
      const comment = newPostOrComment(event, commenter, withMentions(event, commentText), ++lastCommentId);
      const created = event.inMinutes(-minutesAgo / (parent_comment ? 8 : 4) - index);
      return [{ ...comment, created, likes: likes(6), parent_comment }, ...seedComments(replies, comment.id)];
    });

  return {
    ...newPostOrComment(event, author, withMentions(event, text), id),
    module: MODULE_IDS.feed,
    created: event.inMinutes(-minutesAgo),
    likes: likes(40),
    photo: photo ? pictures(event).scene(id + 60) : null,
    video,
    comments: seedComments(comments, null),
  };
}

function withMentions(event: SandboxEvent, text: string): string {
  return text.replace(/@(\d+)/g, (_, id: string) => {
    const { first_name, last_name } = personById(event, Number(id));
    return `<pv-tag data-tagged-ct="people" data-tagged-id="${id}">@${first_name} ${last_name}</pv-tag>`;
  });
}

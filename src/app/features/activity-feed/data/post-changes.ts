import type { FeedComment, FeedPost } from './feed-post.model';

// Each change may be applied twice: after the response and after the realtime message. So these functions are
// idempotent.

export function withLike<Liked extends { likes: number[] }>(record: Liked, userId: number, liked: boolean): Liked {
  const others = record.likes.filter((id) => id !== userId);
  return { ...record, likes: liked ? [...others, userId] : others };
}

export function withComment(post: FeedPost, comment: FeedComment): FeedPost {
  const { comments = [] } = post;
  return comments.some(({ id }) => id === comment.id) ? post : { ...post, comments: [comment, ...comments] };
}

export function withoutComment(post: FeedPost, commentId: number): FeedPost {
  return { ...post, comments: post.comments?.filter(({ id }) => id !== commentId) };
}

export function changeComment(post: FeedPost, id: number, change: (comment: FeedComment) => FeedComment): FeedPost {
  return { ...post, comments: post.comments?.map((comment) => (comment.id === id ? change(comment) : comment)) };
}

import type { CommentMessage, CreatedComment, FeedComment } from '@features/activity-feed/data/feed-post.model';
import type { Context } from 'hono';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import type { SandboxEvent } from '../../platform/event';
import { visiblePostOr404 } from './endpoints';
import { feedPostsOf, feedSettingsOf, newPostOrComment, setLike, type StoredPost } from './records';

function publishComment(event: SandboxEvent, action: string, post: StoredPost, { id, likes, moderation }: FeedComment) {
  if (moderation === 'accepted')
    event.publish(`feedpostcomment.${action}`, { id, likes, feed_post: post.id } satisfies CommentMessage);
}

function requestedComment(c: Context<EventEnv>) {
  const id = Number(c.req.param('id'));
  const post = valueOr404(
    feedPostsOf(c.var.event).find(({ comments }) => comments.some((comment) => comment.id === id)),
  );
  return { post, comment: findByIdOr404(post.comments, id) };
}

async function addComment(c: Context<EventEnv>, parentId?: string) {
  const { event } = c.var;
  const person = requirePerson(c);
  const { text, feed_post } = await readBody(c, { text: 'string', feed_post: 'number' });
  if (!text) throwHttpError(400, { text: ['This field may not be blank.'] });
  const post = visiblePostOr404(c, feed_post);
  const comment: FeedComment = {
    ...newPostOrComment(event, person.id, text),
    parent_comment: parentId ? findByIdOr404(post.comments, parentId).id : null,
    moderation: feedSettingsOf(event).comments_moderated ? 'pending' : 'accepted',
  };
  post.comments.unshift(comment);
  publishComment(event, 'create', post, comment);
  const { author, ...fields } = comment;
  return c.json({ ...fields, author_inline: author } satisfies CreatedComment, 201);
}

export function registerFeedCommentEndpoints({ api }: Routers): void {
  api.post('/feedpostcomments/', (c) => addComment(c));
  api.post('/feedpostcomments/:id/reply/', (c) => addComment(c, c.req.param('id')));

  for (const verb of ['like', 'unlike']) {
    api.post(`/feedpostcomments/:id/${verb}/`, (c) => {
      const { post, comment } = requestedComment(c);
      setLike(comment, requirePerson(c).id, verb === 'like');
      publishComment(c.var.event, 'update', post, comment);
      return c.json({});
    });
  }

  api.delete('/feedpostcomments/:id/', (c) => {
    const { post, comment } = requestedComment(c);
    if (comment.author?.id !== requirePerson(c).id) throwHttpError(403, 'This comment is not yours.');
    post.comments = post.comments.filter(
      ({ id, parent_comment }) => id !== comment.id && parent_comment !== comment.id,
    );
    publishComment(c.var.event, 'delete', post, comment);
    return c.body(null, 204);
  });
}

import type { Context } from 'hono';
import { tablePage } from '../../http/paging';
import { findByIdOr404, valueOr404, readBody, throwHttpError, requirePerson } from '../../http/requests';
import type { EventEnv, Routers } from '../../http/routers';
import { modulesOf } from '../../platform/modules';
import { pendingUploadsOf, videosOf } from '../videos/records';
import {
  feedPostsOf,
  feedSettingsOf,
  isVisibleTo,
  newPost,
  publishPost,
  reportedPostsOf,
  setLike,
  type StoredPost,
} from './records';

export function visiblePostOr404(c: Context<EventEnv>, id: number | string | undefined): StoredPost {
  const post = findByIdOr404(feedPostsOf(c.var.event), id);
  return valueOr404(isVisibleTo(c.var.login?.person.id, post) ? post : undefined);
}

function ownPost(c: Context<EventEnv>): StoredPost {
  const person = requirePerson(c);
  const post = visiblePostOr404(c, c.req.param('id'));
  return post.author?.id === person.id ? post : throwHttpError(403, 'This post is not yours.');
}

function withVisibleComments(c: Context<EventEnv>, post: StoredPost): StoredPost {
  return { ...post, comments: post.comments.filter((comment) => isVisibleTo(c.var.login?.person.id, comment)) };
}

export function registerFeedPostEndpoints({ api }: Routers): void {
  api.get('/modules/:module/feed/', (c) => {
    findByIdOr404(modulesOf(c.var.event), c.req.param('module'));
    return c.json(feedSettingsOf(c.var.event));
  });

  api.get('/feedposts/table/', (c) => {
    const viewer = c.var.login?.person;
    const posts = feedPostsOf(c.var.event).filter(
      (post) =>
        String(post.module) === c.req.query('module__module') &&
        isVisibleTo(viewer?.id, post) &&
        !(post.author && viewer?.mute_feedposts_from.includes(post.author.id)),
    );
    const page = tablePage(c, posts);
    return c.json({ ...page, results: page.results.map((post) => withVisibleComments(c, post)) });
  });

  api.get('/modules/:module/feed/posts/:id/', (c) =>
    c.json(withVisibleComments(c, visiblePostOr404(c, c.req.param('id')))),
  );

  api.post('/feedposts/', async (c) => {
    const { event } = c.var;
    const author = requirePerson(c);
    const { text, module, photo, video } = await readBody(c, {
      text: 'string',
      module: 'number',
      photo: 'string?',
      video: 'number?',
    });
    findByIdOr404(modulesOf(event), module);
    if (!text && !photo && !video)
      throwHttpError(400, { non_field_errors: ['A post needs a text, a photo or a video.'] });
    if (video && pendingUploadsOf(event).has(findByIdOr404(videosOf(event), video).id))
      throwHttpError(400, { video: ['Still uploading.'] });

    const post = { ...newPost(event, author.id, text), module, photo, video };
    if (feedSettingsOf(event).moderated) post.moderation = 'pending';
    feedPostsOf(event).unshift(post);
    publishPost(event, 'create', post);
    return c.json(post, 201);
  });

  api.patch('/modules/:module/feed/posts/:id/', async (c) => {
    const post = ownPost(c);
    post.text = (await readBody(c, { text: 'string', module: 'number' })).text;
    publishPost(c.var.event, 'update', post);
    return c.json(withVisibleComments(c, post));
  });

  api.delete('/feedposts/:id/', (c) => {
    const post = ownPost(c);
    const posts = feedPostsOf(c.var.event);
    posts.splice(posts.indexOf(post), 1);
    publishPost(c.var.event, 'delete', post);
    return c.body(null, 204);
  });

  for (const verb of ['like', 'unlike']) {
    api.post(`/feedposts/:id/${verb}/`, (c) => {
      const post = visiblePostOr404(c, c.req.param('id'));
      setLike(post, requirePerson(c).id, verb === 'like');
      publishPost(c.var.event, 'update', post);
      return c.json({});
    });
  }

  api.post('/feedposts/:id/flag-post/', async (c) => {
    const post = visiblePostOr404(c, c.req.param('id'));
    reportedPostsOf(c.var.event).push({ post: post.id, ...(await readBody(c, { reason: 'string' })) });
    return c.json({}, 201);
  });
}

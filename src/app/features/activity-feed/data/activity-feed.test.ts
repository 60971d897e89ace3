import { TestBed } from '@angular/core/testing';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ActivityFeedFacadeService } from './activity-feed-facade.service';
import { ActivityFeedListEffects } from './activity-feed-list.effects';
import { ActivityFeedPostPageEffects } from './activity-feed-post-page.effects';
import { ActivityFeedPostEffects } from './activity-feed-post.effects';
import {
  ActivityFeedActions,
  ActivityFeedListActions,
  ActivityFeedPostModalActions,
  ActivityFeedPostPageActions,
} from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';
import { injectCommentDrafts, threadIdOf } from './comment-drafts';
import type { FeedComment, FeedPost } from './feed-post.model';

const ME = 1;
const author = { id: 2, first_name: 'Tom', last_name: 'Lindqvist' };
const post = (id: number): FeedPost => ({ id, author, text: '', likes: [], created: '', moderation: 'accepted' });
const comment = (id: number): FeedComment => ({ ...post(id), text: '', parent_comment: null });
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index);

function setUp() {
  const messages = new Subject<{ topic: string; action: string; data: object }>();
  const getTopicStream = (name: string) => messages.pipe(filter(({ topic }) => topic === name));
  const store = setUpStore(
    provideState(activityFeedFeature),
    provideEffects(ActivityFeedListEffects, ActivityFeedPostEffects, ActivityFeedPostPageEffects),
    { provide: AblyMessagingService, useValue: { getTopicStream } },
  );
  const authenticatedPerson = { id: ME, mute_feedposts_from: [9] } as AuthenticatedPerson;
  store.dispatch(AuthenticationApiActions.refreshAuthenticatedPersonSuccess({ authenticatedPerson }));

  /** Responds to all pending page requests, and to those that follow, as if the feed had the posts with these ids. */
  const serve = (ids: number[], row = post) => {
    for (let open = store.requests('/table/'); open.length > 0; open = store.requests('/table/')) {
      for (const request of open) {
        const { params } = request.request;
        const offset = Number(params.get('offset'));
        const end = offset + Number(params.get('limit'));
        const next = end < ids.length ? 'more' : null;
        request.flush({ count: ids.length, next, previous: null, results: ids.slice(offset, end).map(row) });
      }
    }
  };

  const drafts = TestBed.runInInjectionContext(injectCommentDrafts);
  return {
    ...store,
    drafts,
    sendComment: (text: string, parentId?: number) => {
      const thread = threadIdOf(1, parentId);
      drafts.setText(thread, text);
      const [comment] = drafts.startSending(thread);
      const target = { moduleId: 6, author: null };
      if (comment) store.dispatch(ActivityFeedActions.submitComment({ postId: 1, thread, comment, parentId, target }));
    },
    serve,
    publish: (topic: string, action: string, data: object) => messages.next({ topic, action, data }),
    list: () => store.read(activityFeedFeature.selectListView),
    page: () => store.read(activityFeedFeature.selectPostPageView),
    pendingWrites: () => store.read(activityFeedFeature.selectPendingWrites),
    scroll: (position: 'top' | 'bottom') => store.dispatch(ActivityFeedListActions.scrollTo({ position })),
    openList: () => {
      store.dispatch(ActivityFeedListActions.enterPage({ moduleId: 6 }));
      store.respond('/modules/6/feed/');
      serve(range(1, 90));
    },
    respondWithPost: (comments: FeedComment[]) => {
      store.respond('/feed/posts/1/', { ...post(1), comments });
      store.respond('/modules/6/feed/');
    },
  };
}

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('the list', () => {
  it.each([
    ['down', 'bottom', range(1, 90), range(31, 60)],
    ['down after a deletion', 'bottom', range(2, 90), range(32, 61)],
    ['down after twenty new posts', 'bottom', [...range(101, 120), ...range(1, 90)], range(26, 55)],
    ['up after two new posts', 'top', [101, 102, ...range(1, 90)], [101, 102, ...range(1, 28)]],
  ] as const)('loads adjoining posts without gaps when the user scrolls %s', (_, position, feed, expected) => {
    const { list, openList, scroll, serve } = setUp();
    openList();
    for (const step of ['bottom', 'bottom'] as const) {
      scroll(step);
      serve(range(1, 90));
    }
    scroll(position);
    serve([...feed]);
    expect(list().posts.map(({ id }) => id)).toEqual(expected);
  });

  it('refetches a failed page on scrolling, and cancels a pending page on a reload', () => {
    const { dispatch, list, openList, respondWithError, requests, scroll, toasts } = setUp();
    openList();
    scroll('bottom');
    respondWithError('offset=15');
    expect([list().window.hasFailed, toasts().length]).toEqual([true, 1]);

    scroll('bottom');
    const [retry] = requests('offset=15');
    dispatch(ActivityFeedListActions.viewNewPosts());
    expect(retry?.cancelled).toBe(true);
  });

  it("announces only other people's new posts, and ignores messages without an author", () => {
    const { list, openList, publish } = setUp();
    openList();
    publish('feedpost', 'create', { id: 200 });
    publish('feedpost', 'create', { id: 201, author_inlined: { id: ME } });
    expect(list().hasNewPosts).toBe(false);
    publish('feedpost', 'create', { id: 202, author_inlined: author });
    expect(list().hasNewPosts).toBe(true);
  });

  it('after missed messages, updates the loaded posts in place and announces new ones', () => {
    vi.useFakeTimers();
    const { list, openList, request, scroll, serve } = setUp();
    const missMessages = () => {
      TestBed.inject(MissedMessagesService).reportGap();
      vi.advanceTimersByTime(10_000);
    };
    openList();
    for (const step of ['bottom', 'bottom'] as const) {
      scroll(step);
      serve(range(1, 90));
    }
    const loadedIds = range(16, 45);

    missMessages();
    serve(range(1, 90));
    expect([list().posts.map(({ id }) => id), list().hasNewPosts]).toEqual([loadedIds, false]);

    missMessages();
    const newer = { ...post(201), created: '2026-06-10T10:15:00Z' };
    request('offset=0').flush({ count: 91, results: [newer, ...range(1, 14).map(post)] });
    request('offset=16&limit=30').flush({ count: 91, results: loadedIds.map((id) => ({ ...post(id), likes: [id] })) });
    expect(list().posts.map(({ id, likes }) => [id, ...likes])).toEqual(loadedIds.map((id) => [id, id]));
    expect(list().hasNewPosts).toBe(true);
  });
});

const dated = (id: number) => ({ ...post(id), created: `2026-06-10T10:${99 - id}:00Z` });

describe('after missed messages, the list', () => {
  it.each([
    [
      'drops a deleted post',
      range(1, 20),
      range(1, 20).filter((id) => id !== 5),
      range(1, 15).filter((id) => id !== 5),
    ],
    ['drops a deleted post at the end of a short feed', [1, 2], [1], [1]],
    ['keeps the posts that new posts have pushed down', range(1, 20), [40, 41, 42, ...range(1, 20)], range(1, 15)],
  ])('%s', (_, before, after, expected) => {
    vi.useFakeTimers();
    const { respond, dispatch, list, serve } = setUp();
    dispatch(ActivityFeedListActions.enterPage({ moduleId: 6 }));
    respond('/modules/6/feed/');
    serve(before, dated);
    TestBed.inject(MissedMessagesService).reportGap();
    vi.advanceTimersByTime(10_000);
    serve(after, dated);
    expect(list().posts.map(({ id }) => id)).toEqual(expected);
  });
});

it('keeps the posts that load on scrolling up while the list reloads after missed messages', () => {
  vi.useFakeTimers();
  const { list, openList, request, scroll, serve } = setUp();
  openList();
  for (const step of ['bottom', 'bottom'] as const) {
    scroll(step);
    serve(range(1, 90));
  }
  TestBed.inject(MissedMessagesService).reportGap();
  vi.advanceTimersByTime(10_000);
  request('offset=0').flush({ count: 90, results: range(1, 15).map(dated), next: '' });
  const reload = request('offset=15&limit=30');
  scroll('top');
  request('offset=0').flush({ count: 90, results: range(1, 15).map(dated), next: '' });
  reload.flush({ count: 90, results: range(16, 45).map(dated), next: 'more' });
  expect(list().posts.map(({ id }) => id)).toEqual(range(1, 30));
});

describe('a response from before a change', () => {
  it('doesn’t undo the change, neither in the list nor on the post page', () => {
    vi.useFakeTimers();
    const { respond, respondWithPost, dispatch, list, openList, page, request, requests, sendComment, serve } = setUp();
    openList();
    TestBed.inject(MissedMessagesService).reportGap();
    vi.advanceTimersByTime(10_000);
    const staleList = request('/table/');
    sendComment('Mine');
    respond('/feedpostcomments/', { id: 5, author_inline: author });
    staleList.flush({ count: 90, results: range(1, 15).map(post) });
    expect(list().posts[0]?.comments).toHaveLength(1);
    serve(range(1, 90));

    dispatch(ActivityFeedPostPageActions.enterPage({ moduleId: 6, postId: 1 }));
    const [stalePost] = requests('/feed/posts/1/');
    dispatch(ActivityFeedActions.togglePostLike({ post: post(1) }));
    respond('/feedposts/1/like/');
    stalePost?.flush(post(1));
    respond('/modules/6/feed/');
    expect(page().post).toBeUndefined();
    respondWithPost([comment(5)]);
    expect(page().post?.comments).toHaveLength(1);
  });
});

describe('writes', () => {
  it('sends a double-tapped like once, and keeps the like if the realtime update comes before the response', () => {
    const { respond, dispatch, list, openList, publish, pendingWrites } = setUp();
    openList();
    dispatch(ActivityFeedActions.togglePostLike({ post: post(1) }));
    dispatch(ActivityFeedActions.togglePostLike({ post: post(1) }));
    publish('feedpost', 'update', { id: 1, likes: [ME], text: '' });
    respond('/feedposts/1/like/');
    expect([list().posts[0]?.likes, pendingWrites().postLikesInProgress]).toEqual([[ME], []]);
  });

  it('sends every comment, and returns a rejected one to its field', () => {
    const { drafts, respondWithError, request, sendComment, toasts, pendingWrites } = setUp();
    sendComment('First', 5);
    sendComment('1 < 2');
    drafts.setText(1, 'Third');
    respondWithError('/feedpostcomments/5/reply/');
    expect([drafts.textOf(1), drafts.textOf(threadIdOf(1, 5)), pendingWrites().repliesInProgress]).toEqual([
      'Third',
      'First',
      [],
    ]);
    expect(toasts()).toHaveLength(1);

    expect(request('/feedpostcomments/').request.body).toEqual({ feed_post: 1, text: '1 &lt; 2' });
  });

  it('returns a comment without a response to its field, unless the server has stored it', () => {
    vi.useFakeTimers();
    const { respond, drafts, list, openList, requests, sendComment } = setUp();
    openList();
    for (const text of ['Stored', 'Lost']) sendComment(text);
    for (const open of [1, 1]) {
      expect(requests('/feedpostcomments/')).toHaveLength(open);
      vi.advanceTimersByTime(60_000);
      respond('/feed/posts/1/', { ...post(1), comments: [{ ...comment(5), text: 'Stored', author: { id: ME } }] });
    }
    expect([list().posts[0]?.comments?.map(({ id }) => id), drafts.textOf(1)]).toEqual([[5], 'Lost']);
  });

  it('hiding an author keeps the authors who were hidden before, here or on another device', () => {
    const { respond, dispatch, request } = setUp();
    dispatch(ActivityFeedActions.hideAuthorPosts({ authorId: 2 }));
    dispatch(ActivityFeedActions.hideAuthorPosts({ authorId: 3 }));
    respond('/edit-profile/', { mute_feedposts_from: [9] });
    respond('/edit-profile/');
    respond('/edit-profile/', { mute_feedposts_from: [9, 2, 8] });
    expect(request('/edit-profile/').request.body).toEqual({ mute_feedposts_from: [9, 2, 8, 3] });
  });

  it('reports the outcome of a post only to its own dialogs, and sends equal posts once', () => {
    const { requests } = setUp();
    const outcomes: string[] = [];
    for (const text of ['first', 'second', 'second']) {
      TestBed.inject(ActivityFeedFacadeService)
        .submit((submission) => ActivityFeedPostModalActions.submit({ ...submission, moduleId: 6, post: { text } }))
        .subscribe((isStored) => outcomes.push(`${text} ${String(isStored)}`));
    }
    const [, second, ...more] = requests('/feedposts/?module=6');
    second?.flush({});
    expect([more, outcomes]).toEqual([[], ['second true', 'second true']]);
  });

  it('finds a stored photo post without text if its response is lost', () => {
    vi.useFakeTimers();
    const { openList, serve } = setUp();
    openList();
    const outcomes: boolean[] = [];
    TestBed.inject(ActivityFeedFacadeService)
      .submit((submission) =>
        ActivityFeedPostModalActions.submit({ ...submission, moduleId: 6, post: { text: '', photo: 'a' } }),
      )
      .subscribe((isStored) => outcomes.push(isStored));
    vi.advanceTimersByTime(10_000);
    serve([91], (id) => ({ ...post(id), author: { ...author, id: ME }, text: null, created: '2026-06-10' }));
    expect(outcomes).toEqual([true]);
  });
});

describe('the post page', () => {
  it('reloads only for comments on the open post, and shows the user’s own new comment once', () => {
    vi.useFakeTimers();
    const { respond, respondWithPost, dispatch, page, publish, requests, sendComment } = setUp();
    dispatch(ActivityFeedPostPageActions.enterPage({ moduleId: 6, postId: 1 }));
    respondWithPost([]);
    sendComment('Mine');
    publish('feedpostcomment', 'create', { id: 5, feed_post: 1 });
    vi.advanceTimersByTime(2000);
    respond('/feed/posts/1/', { ...post(1), comments: [comment(5)] });
    respond('/feedpostcomments/', { id: 5, author_inline: author });
    expect(page().post?.comments).toHaveLength(1);

    publish('feedpostcomment', 'create', { id: 8, feed_post: 2 });
    vi.advanceTimersByTime(2000);
    expect(requests('/feed/posts/')).toEqual([]);
  });

  it('ends the reply to a comment once that comment is deleted', () => {
    const { respond, respondWithPost, dispatch, page } = setUp();
    dispatch(ActivityFeedPostPageActions.enterPage({ moduleId: 6, postId: 1 }));
    respondWithPost([comment(5)]);
    dispatch(ActivityFeedPostPageActions.replyCommentClick({ comment: comment(5) }));
    dispatch(ActivityFeedPostPageActions.deleteComment({ comment: comment(5) }));
    expect(page().replyingToComment?.id).toBe(5);
    respond('/feedpostcomments/5/');
    expect(page().replyingToComment).toBeUndefined();
  });
});

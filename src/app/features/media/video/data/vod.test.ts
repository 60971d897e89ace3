import { TestBed } from '@angular/core/testing';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it } from 'vitest';
import type { Video } from './video.model';
import { VideoSearchPaginationStore } from './vod-pagination.stores';
import { VodActions } from './vod.actions';
import { VodEffects } from './vod.effects';
import { vodFeature } from './vod.reducer';

function setUp() {
  const app = setUpStore(provideState(vodFeature), provideEffects(VodEffects));
  const requestTokens = (id: number) =>
    app.dispatch(
      VodActions.getVideoPlaybackTokens({ moduleId: 12, video: { id, liked: false, like_count: 5 } as Video }),
    );
  const open = (id: number) => {
    requestTokens(id);
    app.respond(`/videos/${id}/playback-ids/`, [{ playback_id: 'a/b' }]);
    app.respond('/playback-ids/a%2Fb/get-playback-tokens/');
  };
  return { ...app, requestTokens, open, video: () => app.read(vodFeature.selectVideo)?.video };
}

it('sends one request for a double tap on Like, and counts the like only for the liked video', () => {
  const app = setUp();
  app.open(1);
  app.dispatch(VodActions.likeVideo({ videoId: 1 }));
  app.dispatch(VodActions.likeVideo({ videoId: 1 }));
  app.open(2);
  app.respond('/videos/1/like/');
  expect(app.video()).toEqual({ id: 2, liked: false, like_count: 5 });

  app.dispatch(VodActions.likeVideo({ videoId: 2 }));
  app.respond('/videos/2/like/');
  app.dispatch(VodActions.unlikeVideo({ videoId: 2 }));
  app.respondWithError('/videos/2/unlike/');
  expect(app.video()).toEqual({ id: 2, liked: true, like_count: 6 });
  expect(app.toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
});

it('reports a video without playback ids, and cancels the requests when the page closes', () => {
  const app = setUp();
  app.requestTokens(1);
  app.respond('/playback-ids/', []);
  expect(app.toasts()).toEqual(['NO_PLAYBACK_IDS']);

  app.requestTokens(2);
  app.dispatch(VodActions.leaveVideoPage());
  expect(app.requests('/playback-ids/')).toEqual([]);
});

it('shows a toast if a search fails, but not if the initial load does', () => {
  const { respondWithError, toasts } = setUpStore(
    VideoSearchPaginationStore,
    provideState('router', () => ({ state: { root: { params: { moduleId: '12' } } } })),
  );
  const results = TestBed.inject(VideoSearchPaginationStore);
  results.initialise({ page: 1 });
  respondWithError('/search/');
  expect(toasts()).toEqual([]);
  results.patchQuery({ search: 'sponge' });
  respondWithError('/search/');
  expect(toasts()).toHaveLength(1);
});

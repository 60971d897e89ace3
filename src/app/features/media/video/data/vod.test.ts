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
  const ask = (id: number) =>
    app.dispatch(
      VodActions.getVideoPlaybackTokens({ moduleId: 12, video: { id, liked: false, like_count: 5 } as Video }),
    );
  const open = (id: number) => {
    ask(id);
    app.respond(`/videos/${id}/playback-ids/`, [{ playback_id: 'a/b' }]);
    app.respond('/playback-ids/a%2Fb/get-playback-tokens/');
  };
  return { ...app, ask, open, video: () => app.read(vodFeature.selectVideo)?.video };
}

it('sends a double tap once, and counts a like only for the video that it was given to', () => {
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

it('asks for no tokens without a playback id, and abandons the chain with the page', () => {
  const app = setUp();
  app.ask(1);
  app.respond('/playback-ids/', []);
  expect(app.toasts()).toEqual(['NO_PLAYBACK_IDS']);

  app.ask(2);
  app.dispatch(VodActions.leaveVideoPage());
  expect(app.requests('/playback-ids/')).toEqual([]);
});

it('a failed first load shows no toast, and a failed search does', () => {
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

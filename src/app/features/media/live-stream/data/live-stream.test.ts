import { provideRouter } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { expect, it } from 'vitest';
import { posterBackground } from '../ui/live-stream-list/live-stream-list.component';
import { LiveStreamPageEffects } from './live-stream-page.effects';
import { liveStreamPageFeature } from './live-stream-page.reducer';
import { LiveStreamListPageActions as Page, LiveStreamPageActions } from './live-stream.actions';
import { LiveStreamEffects } from './live-stream.effects';
import type { LiveStream } from './live-stream.model';
import { liveStreamFeature } from './live-stream.reducer';

const streams = ['active', 'active', 'disabled', 'active'].map((status, index) => ({ id: index + 1, status }));

it("lists a module's streams in the module's order, and keeps them when a refresh fails", () => {
  const app = setUpStore(provideState(liveStreamFeature), provideEffects(LiveStreamEffects));
  app.dispatch(Page.enterPage({ moduleId: 11 }));
  app.respond('/live-streams/', streams);
  app.respond('/modules/11/', { module: 11, streams: [2, 3, 9, 1] });
  const shown = { status: 'loaded', active: [{ id: 2 }, { id: 1 }], idle: [] };
  expect(app.read(liveStreamFeature.selectListView)).toMatchObject(shown);

  app.dispatch(Page.refreshPageData({ moduleId: 11 }));
  app.respondWithError('/live-streams/');
  expect(app.read(liveStreamFeature.selectListView)).toMatchObject(shown);

  app.dispatch(Page.refreshPageData({ moduleId: 11 }));
  app.dispatch(Page.enterPage({ moduleId: 12 }));
  expect(app.requests('/modules/11/')).toEqual([]);
});

it('fetches new tokens when a broadcast has become a replay, and when it is live again', () => {
  const app = setUpStore(provideRouter([]), provideState(liveStreamPageFeature), provideEffects(LiveStreamPageEffects));
  const tokens = (playback_token: string) => ({ playback_id: 'a', playback_token });
  app.dispatch(LiveStreamPageActions.enterPage({ streamId: 2 }));
  app.respond('/live-streams/2/get-playback-tokens/', tokens('old'));
  app.respond('/live-streams/2/', { id: 2, status: 'idle' });

  for (const [token, fields] of Object.entries({
    new: { status: 'idle', complete: true },
    next: { status: 'active' },
  })) {
    app.dispatch(LiveStreamPageActions.streamChanged({ stream: { id: 2, ...fields } as LiveStream }));
    app.respond('/live-streams/2/get-playback-tokens/', tokens(token));
    expect(app.read(liveStreamPageFeature.selectTokens)).toEqual(tokens(token));
  }
});

it.each([
  ['https://m.example/a.png', 'url("https://m.example/a.png?d=744x220")'],
  ['https://m.example/a.png?sig=1#x', 'url("https://m.example/a.png?sig=1&d=744x220#x")'],
  ['a"),url("b', 'url("a\\22 ),url(\\22 b?d=744x220")'],
])("adds the size to the poster's URL %s", (poster, background) => {
  expect(posterBackground(poster)).toBe(background);
});

import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { AgendaModuleSettings } from '@features/agenda/data/agenda.model';
import type { SessionRecord } from '@features/agenda/data/session.model';
import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { newLogin } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import { AgendaApiActions, AgendaSessionActions } from './agenda-session.actions';
import { SessionMediaEffects } from './session-media.effects';
import { sessionPageFeature } from './session-page.reducer';

const person = (attending_in_person = false) =>
  AuthenticationApiActions.refreshAuthenticatedPersonSuccess({
    authenticatedPerson: { id: 1, attending_in_person } as AuthenticatedPerson,
  });

function open(fields: object, { isInPerson = false } = {}) {
  const bed = setUpStore(provideRouter([]), provideState(sessionPageFeature), provideEffects(SessionMediaEffects));
  bed.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('token') }));
  bed.dispatch(person(isInPerson));
  const session = { id: 7, ...fields } as SessionRecord;
  bed.dispatch(AgendaApiActions.fetchSessionPageSuccess({ session, module: {} as AgendaModuleSettings }));
  return bed;
}

describe('the media of a session', () => {
  const video = { id: 1 };
  const livestream = { id: 2 };
  const replay = { id: 2, complete: true };

  it.each([
    [{ video, livestream }, ['live-streams/2/get-playback-tokens/']],
    [{ video, livestream, simulive_enabled: true }, ['videos/1/playback-ids/']],
    [{ video, livestream: replay }, ['videos/1/playback-ids/']],
    [{ livestream: { id: 2, status: 'idle' } }, ['live-streams/2/get-playback-tokens/']],
    [{ livestream: { id: 2, stream_url: 'https://example.org/live.m3u8' } }, []],
  ])('%j: requests %j', (fields, paths) => {
    const sent = open(fields).requests('');
    expect(sent.map(({ request }) => request.url.split('/demo/')[1])).toEqual(paths);
  });

  it('requests no tokens while an in-person attendee sees no player', () => {
    const { dispatch, requests } = open({ video, livestream }, { isInPerson: true });
    expect(requests('')).toEqual([]);
    dispatch(person());
    expect(requests('live-streams/2/get-playback-tokens/')).toHaveLength(1);

    const over = { id: 2, status: 'idle', complete: true } as LiveStream;
    dispatch(AgendaSessionActions.realtimeLiveStreamUpdate({ liveStream: over }));
    expect(requests('videos/1/playback-ids/')).toHaveLength(1);
  });

  it('reports a video without playback ids, unless the stream has a replay', () => {
    const { respond, read } = open({ video });
    respond('playback-ids', []);
    expect(read(sessionPageFeature.selectPlaybackError)).toBe('NO_PLAYBACK_IDS');

    TestBed.resetTestingModule();
    const over = open({ video, livestream: replay });
    over.respond('playback-ids', []);
    over.respondWithError('live-streams/2/get-playback-tokens/', 404);
    expect(over.read(sessionPageFeature.selectPlaybackError)).toBe('NO_PLAYBACK_IDS');

    TestBed.inject(ReadRetryService).tryAgain();
    over.respond('playback-ids', []);
    over.respond('live-streams/2/get-playback-tokens/', { playback_id: 'replay' });
    expect(over.read(sessionPageFeature.selectSessionPageState)).toMatchObject({
      playbackTokens: { playback_id: 'replay' },
      playbackError: undefined,
    });
  });

  it('reports a failed request for playback ids, and drops a pending call when the page is left', () => {
    const { respondWithError, read, dispatch, respond } = open({ video, video_call: 3 });
    respondWithError('playback-ids');
    expect(read(sessionPageFeature.selectPlaybackError)).toContain('500');

    dispatch(AgendaSessionActions.joinEmbeddedMeeting());
    dispatch(AgendaSessionActions.leavePage());
    respond('/video-calls/3/join/', { video_call_link: 'https://calls.example/3' });
    expect(read(sessionPageFeature.selectEmbeddedVideoCallUrl)).toBeUndefined();
  });

  it('fetches tokens before a stream goes live, and new ones for its replay and its recording', () => {
    const { respond, dispatch, read, requests } = open({ livestream: { id: 2, status: 'idle' } });
    const change = (fields: object) =>
      dispatch(AgendaSessionActions.realtimeLiveStreamUpdate({ liveStream: { id: 2, ...fields } as LiveStream }));
    const token = () => read(sessionPageFeature.selectPlaybackTokens)?.playback_token;

    respond('/get-playback-tokens/', { playback_id: 'a', playback_token: 'live' });
    change({ status: 'active' });
    change({ status: 'active', title: 'Corrected' });
    expect(requests('/get-playback-tokens/')).toEqual([]);
    expect(token()).toBe('live');

    change({ status: 'active', complete: true });
    respond('/get-playback-tokens/', { playback_id: 'a', playback_token: 'late' });
    expect(token()).toBe('late');
    change({ status: 'idle', complete: true, title: 'Replay' });
    respond('/get-playback-tokens/', { playback_id: 'b', playback_token: 'replay' });
    expect(token()).toBe('replay');
    change({ status: 'active' });
    respond('/get-playback-tokens/', { playback_id: 'a', playback_token: 'goes on' });
    expect(token()).toBe('goes on');
    change({ status: 'idle', complete: true });
    respond('/get-playback-tokens/', { playback_id: 'b', playback_token: 'replay' });

    const session = { id: 7, video, livestream: { id: 2, complete: true } } as SessionRecord;
    dispatch(AgendaSessionActions.sessionChanged({ session }));
    expect(requests('playback-ids')).toHaveLength(1);
    expect(token()).toBeUndefined();
  });

  it.each([undefined, 'javascript:alert(1)', '/demo/user/account'])(
    'does not embed a call with the link %s',
    (link) => {
      const { respond, dispatch, read, toasts } = open({ video_call: 3 });
      dispatch(AgendaSessionActions.joinEmbeddedMeeting());
      respond('/video-calls/3/join/', { video_call_link: link });
      expect(read(sessionPageFeature.selectEmbeddedVideoCallUrl)).toBeNull();
      expect(toasts()).toHaveLength(1);
    },
  );
});

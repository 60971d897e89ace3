import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { httpUrl } from '@core/content/links/safe-url';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { readEach, readLatest } from '@core/data/loading/read-latest';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { stagger } from '@core/util/streams/stagger';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { LiveStreamApiService } from '@features/media/live-stream/data/live-stream-api.service';
import { needsPlaybackTokens } from '@features/media/live-stream/data/live-stream-rules';
import { NoPlaybackIdsError, VideoApiService } from '@features/media/video/data/video-api.service';
import { NO_PLAYBACK_IDS } from '@features/media/video/data/vod.wire';
import { RondeloService } from '@features/video-calls/rooms/data/rondelo.service';
import { createEffect } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { combineLatest, EMPTY, filter, identity, map, switchMap, take, tap, type Observable } from 'rxjs';
import { AgendaApiActions, AgendaSessionActions } from './agenda-session.actions';
import { SessionCallsApiService } from './session-calls-api.service';
import { sessionPageFeature } from './session-page.reducer';
import { playedStream, replayOf, showsPlayer } from './session-rules';

function playbackFailure({ error }: { error: unknown }) {
  const message = error instanceof NoPlaybackIdsError ? NO_PLAYBACK_IDS : (error as Error).message;
  return AgendaApiActions.fetchPlaybackTokensFailure({ error: message });
}

/** Fetches the tokens for a session's video or stream, and joins its call and its networking room. */
@Injectable()
export class SessionMediaEffects {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly callsApi = inject(SessionCallsApiService);
  private readonly links = inject(UrlUtilityService);
  private readonly page = inject(Store).selectSignal(sessionPageFeature.selectSessionPageState);
  private readonly rooms = inject(RondeloService);
  private readonly streams = inject(LiveStreamApiService);
  private readonly videoApi = inject(VideoApiService);

  readonly fetchVideoPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [
        AgendaApiActions.fetchSessionPageSuccess,
        AgendaSessionActions.sessionChanged,
        AgendaSessionActions.realtimeLiveStreamUpdate,
      ],
      until: [AgendaSessionActions.leavePage],
      read: (action, appName) => {
        const { session, playbackTokens } = this.page();
        if (!session?.video || playedStream(session) || playbackTokens) return EMPTY;
        const { video } = session;
        const replay = replayOf(session);
        const replay$ = replay && !replay.stream_url ? this.streams.renewPlaybackTokens(appName, replay.id) : undefined;
        return this.whenPlayerIsShown(session, action).pipe(
          filter((isLoggedIn) => isLoggedIn),
          switchMap(() => this.videoApi.getVideoTokens(appName, video.id, replay$)),
          map((playbackTokens) => AgendaApiActions.fetchPlaybackTokensSuccess({ playbackTokens })),
        );
      },
      failure: playbackFailure,
      suppressErrorToast: true,
    }),
  );

  readonly fetchLiveStreamPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [
        AgendaApiActions.fetchSessionPageSuccess,
        AgendaSessionActions.sessionChanged,
        AgendaSessionActions.realtimeLiveStreamUpdate,
      ],
      until: [AgendaSessionActions.leavePage],
      read: (action, appName) => {
        const { session, playbackTokens, playbackError } = this.page();
        const stream = session && playedStream(session);
        if (!stream || !needsPlaybackTokens(stream, playbackError ? undefined : playbackTokens)) return EMPTY;
        return this.whenPlayerIsShown(session, action).pipe(
          switchMap(() => this.streams.fetchPlaybackTokens(appName, stream.id)),
          map((tokens) => AgendaApiActions.fetchPlaybackTokensSuccess({ playbackTokens: tokens })),
        );
      },
      failure: playbackFailure,
      suppressErrorToast: true,
    }),
  );

  readonly joinVideoCall$ = createEffect(() =>
    readEach({
      on: [AgendaSessionActions.joinMeeting],
      until: [AgendaSessionActions.leavePage],
      key: ({ type }) => type,
      read: (_, appName) =>
        this.fetchCallLink(appName).pipe(
          tap((link) => void this.links.open(link)),
          map(() => AgendaSessionActions.joinMeetingSuccess()),
        ),
      failure: AgendaSessionActions.joinMeetingFailure,
      // A later automatic retry could put users into a call that they no longer want to join.
      canTryAgain: false,
    }),
  );

  readonly joinEmbeddedVideoCall$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionActions.joinEmbeddedMeeting],
      until: [AgendaSessionActions.leavePage],
      read: (_, appName) =>
        this.fetchCallLink(appName).pipe(
          map((link) => AgendaSessionActions.joinEmbeddedMeetingSuccess({ url: `${link}&embedded=true` })),
        ),
      failure: AgendaSessionActions.joinEmbeddedMeetingFailure,
      // A later automatic retry could open a call that the user no longer wants to join.
      canTryAgain: false,
    }),
  );

  readonly joinRondeloRoom$ = createSideEffect([AgendaSessionActions.joinRondeloRoom], () => {
    const roomId = this.page().session?.rondelo_room;
    if (roomId) this.rooms.generateLinkAndOpenRoom(roomId);
  });

  /**
   * Waits until the page shows a player, then emits whether the user is logged in. Never emits for in-person attendees
   * who get no player. After a realtime message, the value is delayed (see `stagger`), because all clients get the
   * message simultaneously.
   */
  private whenPlayerIsShown(session: SessionRecord, action: Action & { isFromMessage?: boolean }): Observable<boolean> {
    return combineLatest([this.authentication.isAuthenticated(), this.authentication.getAuthenticatedPerson()]).pipe(
      filter(([isLoggedIn, person]) => (person ? showsPlayer(session, person) : !isLoggedIn)),
      map(([isLoggedIn]) => isLoggedIn),
      take(1),
      action.isFromMessage ? stagger() : identity,
    );
  }

  /**
   * Fetches the link to the call. The call's page may use the camera and the microphone, so the link must be an
   * absolute http(s) URL, not a `javascript:` URL or a path within the app.
   */
  private fetchCallLink(appName: string): Observable<string> {
    const callId = this.page().session?.video_call;
    if (!callId) return EMPTY;
    return this.callsApi.getVideoCallLink(appName, callId).pipe(
      map(({ video_call_link: link }) => {
        if (!link || !/^https?:\/\//i.test(link) || !httpUrl(link)) throw new Error('The call has no valid URL.');
        return link;
      }),
    );
  }
}

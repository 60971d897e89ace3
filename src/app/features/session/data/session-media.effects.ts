import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { httpUrl } from '@core/links/safe-url';
import { UrlUtilityService } from '@core/links/url-utility.service';
import { readEach, readLatest } from '@core/loading/read-latest';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { filterNotNull } from '@core/streams/filter-not-null';
import { LiveStreamAblyService } from '@features/media/live-stream/data/live-stream-ably.service';
import { LiveStreamApiService } from '@features/media/live-stream/data/live-stream-api.service';
import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import { NoPlaybackIdsError, VideoApiService } from '@features/media/video/data/video-api.service';
import { RondeloService } from '@features/video-calls/rooms/data/rondelo.service';
import { NO_PLAYBACK_IDS } from '@features/media/video/data/vod.wire';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { EMPTY, filter, map, switchMap, take, takeUntil, tap, type Observable } from 'rxjs';
import { AgendaSessionFacadeService } from './agenda-session-facade.service';
import { AgendaApiActions, AgendaSessionActions } from './agenda-session.actions';
import { SessionCallsApiService } from './session-calls-api.service';
import { playedStream } from './session-rules';

const VISIT_ENDED = [AgendaSessionActions.leavePage, ...LOGIN_ENDED];

function playbackFailure({ error }: { error: unknown }) {
  const message = error instanceof NoPlaybackIdsError ? NO_PLAYBACK_IDS : (error as Error).message;
  return AgendaApiActions.fetchPlaybackTokensFailure({ error: message });
}

/** What a session plays or joins: its video or stream, its call and its room. */
@Injectable()
export class SessionMediaEffects {
  private readonly actions$ = inject(Actions);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly calls = inject(SessionCallsApiService);
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly links = inject(UrlUtilityService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly rooms = inject(RondeloService);
  private readonly streamNews = inject(LiveStreamAblyService);
  private readonly streams = inject(LiveStreamApiService);
  private readonly videos = inject(VideoApiService);

  readonly fetchVideoPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [AgendaApiActions.fetchSessionPageSuccess],
      until: VISIT_ENDED,
      read: ({ session }, appName) => {
        const { video } = session;
        if (!video || playedStream(session)) return EMPTY;
        return this.authentication.isAuthenticated().pipe(
          take(1),
          filter(Boolean),
          switchMap(() => this.videos.getPlayback(appName, video.id)),
          map((playbackTokens) => AgendaApiActions.fetchPlaybackTokensSuccess({ playbackTokens })),
        );
      },
      failure: playbackFailure,
      quiet: true,
    }),
  );

  readonly fetchLiveStreamPlaybackTokens$ = createEffect(() =>
    readLatest({
      on: [AgendaApiActions.fetchSessionPageSuccess, AgendaSessionActions.realtimeLiveStreamUpdate],
      until: VISIT_ENDED,
      read: (_, appName) =>
        this.facade.currentSession().pipe(
          map(playedStream),
          switchMap((stream) =>
            stream && !stream.stream_url ? this.streams.fetchPlaybackTokens(appName, stream.id) : EMPTY,
          ),
          map((playbackTokens) => AgendaApiActions.fetchPlaybackTokensSuccess({ playbackTokens })),
        ),
      failure: playbackFailure,
      quiet: true,
    }),
  );

  readonly listenForStreamUpdates$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaApiActions.fetchSessionPageSuccess),
      switchMap(({ session }) =>
        this.messaging.getTopicStream<LiveStream>('livestream').pipe(
          filter(({ data }) => data.agenda_session?.id === session.id),
          takeUntil(this.actions$.pipe(ofType(AgendaSessionActions.leavePage))),
        ),
      ),
      concatLatestFrom(() => this.facade.getSessionSession()),
      tap(([{ name, data }, session]) => this.streamNews.realTimeUpdate(name, data, session?.livestream)),
      map(([{ data }]) => AgendaSessionActions.realtimeLiveStreamUpdate({ liveStream: data })),
    ),
  );

  readonly joinVideoCall$ = createEffect(() =>
    readEach({
      on: [AgendaSessionActions.joinMeeting],
      until: VISIT_ENDED,
      key: ({ type }) => type,
      read: (_, appName) =>
        this.join(appName).pipe(
          tap((link) => void this.links.open(link)),
          map(() => AgendaSessionActions.joinMeetingSuccess()),
        ),
      failure: AgendaSessionActions.joinMeetingFailure,
    }),
  );

  readonly joinEmbeddedVideoCall$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionActions.joinEmbeddedMeeting],
      until: VISIT_ENDED,
      read: (_, appName) =>
        this.join(appName).pipe(
          map((link) => AgendaSessionActions.joinEmbeddedMeetingSuccess({ url: `${link}&embedded=true` })),
        ),
      failure: AgendaSessionActions.joinEmbeddedMeetingFailure,
    }),
  );

  readonly joinRondeloRoom$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaSessionActions.joinRondeloRoom),
        switchMap(() => this.facade.currentSession()),
        map((session) => session.rondelo_room),
        filterNotNull(),
        tap((roomId) => this.rooms.generateLinkAndOpenRoom(roomId)),
      ),
    { dispatch: false },
  );

  /** The page behind the link is given the camera and the microphone, so it must be a web address. */
  private join(appName: string): Observable<string> {
    return this.facade.currentSession().pipe(
      map((session) => session.video_call),
      filterNotNull(),
      switchMap((callId) => this.calls.getVideoCallLink(appName, callId)),
      map(({ video_call_link: link }) => {
        if (!link || !/^https?:\/\//i.test(link) || !httpUrl(link)) throw new Error('The call has no web address.');
        return link;
      }),
    );
  }
}

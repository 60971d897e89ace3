import { inject, Injectable } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { TopicMessage } from '@core/api/models/realtime.model';
import { injectAppName } from '@core/app/current-app-name';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { IncomingAlertsService } from '@core/data/realtime/incoming-alerts.service';
import { write } from '@core/data/writing/write';
import { BreakpointService } from '@core/device/browser/breakpoint.service';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { AgendaApiService } from '@features/agenda/data/agenda-api.service';
import { sessionSegments } from '@features/agenda/data/agenda-navigation';
import { AgendaActions, AgendaScheduleApiActions } from '@features/agenda/data/agenda.actions';
import { AGENDA_ANALYTICS_KEYS, ScheduleToggleViewEnum } from '@features/agenda/data/agenda.model';
import { ScheduleService } from '@features/agenda/data/schedule.service';
import type { SessionRecord } from '@features/agenda/data/session.model';
import { DocumentsService } from '@features/media/documents/data/documents.service';
import { LiveStreamAblyService } from '@features/media/live-stream/data/live-stream-ably.service';
import { LiveStreamApiService } from '@features/media/live-stream/data/live-stream-api.service';
import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import { enabledTabs } from '@features/session-layout/ui/enabled-tabs';
import { LARGE_SCREEN } from '@features/session-layout/ui/session-layout';
import { SessionTabEnum } from '@features/session-layout/ui/session-tab.model';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  concat,
  defer,
  EMPTY,
  filter,
  forkJoin,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { AgendaApiActions, AgendaSessionActions } from './agenda-session.actions';
import { AgendaService } from './agenda.service';
import { sessionPageFeature } from './session-page.reducer';

@Injectable()
export class AgendaSessionEffects {
  private readonly actions$ = inject(Actions);
  private readonly agenda = inject(AgendaService);
  private readonly alerts = inject(IncomingAlertsService);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly breakpoints = inject(BreakpointService);
  private readonly documents = inject(DocumentsService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly history = inject(NavigationHistoryService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly scheduleService = inject(ScheduleService);
  private readonly session = inject(Store).selectSignal(sessionPageFeature.selectSession);
  private readonly liveStreamAbly = inject(LiveStreamAblyService);
  private readonly streams = inject(LiveStreamApiService);
  private readonly pageLeft$ = this.actions$.pipe(ofType(AgendaSessionActions.leavePage));

  /**
   * Loads the session. Realtime messages announce only changes to its live stream. All other changes are found only
   * when the session is reloaded, such as after an organiser's alert.
   */
  readonly fetchData$ = createEffect(() =>
    readLive({
      on: [AgendaSessionActions.enterPage],
      until: [AgendaSessionActions.leavePage],
      changes: ({ sessionId }) =>
        this.messaging
          .getTopicStream<LiveStream>('livestream')
          .pipe(filter(({ data }) => data.agenda_session?.id === sessionId)),
      resultFromChange: (message) => this.streamChanges([message], EMPTY),
      read: ({ moduleId, sessionId }, appName) =>
        forkJoin({
          session: this.api.getFullSession(appName, moduleId, sessionId),
          module: this.api.getAgendaModule(appName, moduleId),
        }).pipe(map(AgendaApiActions.fetchSessionPageSuccess)),
      reload: ({ moduleId, sessionId }, appName, messages, isJustRead) => {
        if (messages.length > 0) return this.streamChanges(messages, of(null));
        if (isJustRead) return this.streamChanges(messages, this.fetchUnfinishedStream(appName));
        return this.reloadSession(moduleId, sessionId);
      },
      failure: ({ error }, { moduleId, sessionId }) =>
        hasStatus(error, 404)
          ? AgendaApiActions.sessionNotInAgenda({ moduleId, sessionId })
          : AgendaApiActions.fetchSessionPageFailure({ error }),
      suppressErrorToast: true,
    }),
  );

  /**
   * Reloads the session after an organiser's alert. This is a separate effect, so that changes to the live stream don't
   * wait for a slow reload.
   */
  readonly readAfterAlert$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.enterPage),
      switchMap(({ moduleId, sessionId }) =>
        this.alerts.sessionsMayHaveChanged$.pipe(
          switchMap(() =>
            this.readRetry.retryUntilSuccess(this.reloadSession(moduleId, sessionId), (error) =>
              hasStatus(error, 404) ? AgendaApiActions.sessionNotInAgenda({ moduleId, sessionId }) : undefined,
            ),
          ),
          takeUntil(this.pageLeft$),
        ),
      ),
      filterNotNull(),
    ),
  );

  /** Redirects if the session is now in another agenda, because the link may contain the previous agenda's id. */
  readonly followMovedSession$ = createEffect(() =>
    readLatest({
      on: [AgendaApiActions.sessionNotInAgenda],
      until: [AgendaSessionActions.enterPage, AgendaSessionActions.leavePage],
      read: ({ moduleId, sessionId }, appName) =>
        this.api.getSession(appName, sessionId).pipe(
          map(({ agenda }) => {
            if (agenda === moduleId) throw new Error(`Agenda ${moduleId} does not show its session ${sessionId}.`);
            const urlSegments = sessionSegments(agenda, sessionId);
            return NavigationActions.goToAppModule({ urlSegments, extras: { replaceUrl: true, info: 'same page' } });
          }),
        ),
      failure: AgendaApiActions.fetchSessionPageFailure,
      suppressErrorToast: true,
    }),
  );

  readonly fetchPersonalAgenda$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.enterPage),
      map(() => AgendaActions.fetchPersonalAgenda()),
    ),
  );

  readonly pageAnalytics$ = createSideEffect([AgendaSessionActions.enterPage], ({ sessionId }) =>
    this.analytics.viewPage(AGENDA_ANALYTICS_KEYS.sessionPage, sessionId),
  );

  /**
   * Selects a tab when the page has loaded, and again whenever the window starts or stops matching `LARGE_SCREEN`,
   * because large screens have no Content tab.
   */
  readonly goToInitialTab$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaApiActions.fetchSessionPageSuccess),
      switchMap(() =>
        this.breakpoints.matches(LARGE_SCREEN).pipe(
          map((isLarge) => (isLarge ? (enabledTabs(this.session() ?? {})[0] ?? null) : SessionTabEnum.Content)),
          takeUntil(this.pageLeft$),
        ),
      ),
      map((newTab) => AgendaSessionActions.changeTab({ newTab })),
    ),
  );

  readonly toggleSchedule$ = createEffect(() =>
    write({
      on: [AgendaSessionActions.toggleSchedule],
      key: ({ session }) => session.id,
      queue: this.scheduleService.writes,
      send: ({ session }) =>
        this.scheduleService.toggle(session, ScheduleToggleViewEnum.Session, (isInSchedule) =>
          this.agenda.showScheduleDialog(isInSchedule).pipe(takeUntil(this.pageLeft$)),
        ),
      failure: ({ error }, { session }) =>
        AgendaScheduleApiActions.toggleScheduleFailure({
          sessionId: session.id,
          view: ScheduleToggleViewEnum.Session,
          error,
        }),
    }),
  );

  readonly goToPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.openPerson),
      tap(({ personId }) => this.analytics.clickItem('people_list_item', personId)),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );

  readonly openDocument$ = createSideEffect(
    [AgendaSessionActions.openDocument],
    ({ document }) => void this.documents.openDocument(document.id, document.link),
  );

  readonly leaveSession$ = createEffect(() =>
    this.actions$.pipe(ofType(AgendaSessionActions.leaveSession), this.history.backOrHome()),
  );

  /**
   * Fetches only the live stream: the session has just been loaded, but the stream may have started or changed its URL
   * in the meantime.
   */
  private fetchUnfinishedStream(appName: string): Observable<LiveStream | undefined> {
    const stream = this.session()?.livestream;
    return stream && !stream.complete ? this.streams.fetchLiveStreamIfAllowed(appName, stream.id) : EMPTY;
  }

  private streamChanges(
    messages: TopicMessage<LiveStream>[],
    fetchedStream$: Observable<LiveStream | null | undefined>,
  ): Observable<Action> {
    return this.liveStreamAbly
      .getChanges(messages, fetchedStream$, () => this.session()?.livestream ?? null)
      .pipe(
        map((liveStream) =>
          AgendaSessionActions.realtimeLiveStreamUpdate({ liveStream, isFromMessage: messages.length > 0 }),
        ),
      );
  }

  /**
   * Reloads the session. If a realtime message changes the live stream during the request, keeps the changed stream,
   * because it is newer than the response.
   */
  private reloadSession(moduleId: number, sessionId: number): Observable<Action> {
    return defer(() => {
      const stream = this.session()?.livestream ?? null;
      return this.api.getFullSession(this.appName(), moduleId, sessionId).pipe(
        mergeMap((reloaded) => {
          const current = this.session()?.livestream ?? null;
          const session = current === stream ? reloaded : { ...reloaded, livestream: current };
          return concat(this.changes(session), this.streamChanges([], of(session.livestream)));
        }),
      );
    });
  }

  private changes(reloaded: SessionRecord): Observable<Action> {
    const current = this.session();
    // Ignores a changed live stream, which `streamChanges` reports. But a removed live stream counts as a change,
    // because a recording may replace it.
    const session = { ...reloaded, livestream: reloaded.livestream && (current?.livestream ?? null) };
    return isDeepEqual(session, current) ? EMPTY : of(AgendaSessionActions.sessionChanged({ session }));
  }
}

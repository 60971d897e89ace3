import { inject, Injectable } from '@angular/core';
import { API_URLS } from '@core/api/http/api-urls';
import { injectAppName } from '@core/app/current-app-name';
import { DownloadService } from '@core/content/links/download.service';
import { readEach, readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { IncomingAlertsService } from '@core/data/realtime/incoming-alerts.service';
import { write } from '@core/data/writing/write';
import { START_STORAGE_KEYS } from '@core/device/storage/start-storage-keys';
import { StorageService } from '@core/device/storage/storage.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  debounceTime,
  defaultIfEmpty,
  defer,
  EMPTY,
  filter,
  forkJoin,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  type Observable,
} from 'rxjs';
import { AgendaApiService } from './agenda-api.service';
import { dayRange, initialDay, localDaysOf } from './agenda-days';
import { goToSession } from './agenda-navigation';
import { AGENDA_API_PATHS, likelyDay } from './agenda-requests';
import { AgendaModuleActions, AgendaModuleApiActions, AgendaScheduleApiActions } from './agenda.actions';
import { AgendaTabEnum, ScheduleToggleViewEnum, type AgendaModuleSettings } from './agenda.model';
import { AgendaModuleSelectors } from './agenda.selectors';
import { REMOVE_CONFIRMATION, ScheduleService } from './schedule.service';
import type { SessionListItem } from './session.model';
import { injectVisibleDay } from './visible-day';

const SCHEDULE_NOTIFICATION_DURATION_MS = 1000;

interface VisibleSessions {
  date?: number;
  sessions: SessionListItem[];
  searchResults?: SessionListItem[];
}

@Injectable()
export class AgendaModuleEffects {
  private readonly actions$ = inject(Actions);
  private readonly alerts = inject(IncomingAlertsService);
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly dialogs = inject(DialogService);
  private readonly downloads = inject(DownloadService);
  private readonly scheduleService = inject(ScheduleService);
  private readonly storage = inject(StorageService);
  private readonly state = inject(Store).selectSignal(AgendaModuleSelectors.selectState);

  private readonly visibleDay = injectVisibleDay(AgendaModuleSelectors.selectCurrentDate);
  private readonly visitEnded$ = this.actions$.pipe(
    ofType(AgendaModuleActions.enterPage, AgendaModuleActions.leavePage),
  );

  /**
   * In parallel with the module, fetches the sessions of the day that the page will probably show. Keep this effect
   * above `fetchModuleData$`. Otherwise, a prefetched module, which loads synchronously, would cause a second request
   * for the same day.
   */
  readonly fetchLikelyDay$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.enterPage),
      map(({ moduleId, query }) => likelyDay(this.storage.getFromStorage(this.daysKey(moduleId)), query.date)),
      filterNotNull(),
      map((date) => AgendaModuleActions.enterUnloadedDate({ date })),
    ),
  );

  /**
   * Fetches the module. Reloads the visible sessions when the phone wakes or an organiser's alert arrives, because the
   * rooms, times and days of sessions may have changed.
   */
  readonly fetchModuleData$ = createEffect(() =>
    readLive({
      on: [AgendaModuleActions.enterPage],
      until: [AgendaModuleActions.leavePage],
      changes: () => this.alerts.sessionsMayHaveChanged$,
      read: ({ moduleId, query }, appName) =>
        this.api.getAgendaModule(appName, moduleId).pipe(
          map((module) => {
            const days = localDaysOf(module.utc_start_times);
            return AgendaModuleApiActions.fetchModuleDataSuccess({
              module,
              days,
              initialDate: initialDay(days, query.date),
            });
          }),
        ),
      reload: (_, appName, alerts, isJustRead) => {
        const { module, moduleId } = this.state();
        // After an alert, reloads only the visible sessions, not the module. This limits the server load, because all
        // attendees get the alert simultaneously.
        if (alerts.length > 0 && module) return this.reload(appName, of(module));
        // Joining the realtime channel causes a reload seconds after the first read, in case messages were missed.
        // Skips that reload, because the server sends no realtime messages about sessions.
        return isJustRead ? EMPTY : this.reload(appName, this.api.getAgendaModule(appName, moduleId));
      },
      failure: AgendaModuleApiActions.fetchModuleDataFailure,
    }),
  );

  readonly storeDays$ = createSideEffect(
    [AgendaModuleApiActions.fetchModuleDataSuccess, AgendaModuleApiActions.reloadSuccess],
    ({ days }) => this.storage.setStorageItem(this.daysKey(this.state().moduleId), days),
  );

  /** Fetches a day's sessions when the user first opens that day, or opens the day again after a failure. */
  readonly enterDatePage$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleApiActions.fetchModuleDataSuccess, AgendaModuleActions.changeDate),
      mergeMap(() => {
        const { currentDate: date, dateStates } = this.state();
        if (date === undefined || (dateStates[date] && dateStates[date].status !== 'failed')) return [];
        return [AgendaModuleActions.enterUnloadedDate({ date })];
      }),
    ),
  );

  readonly fetchDatePageData$ = createEffect(() =>
    readEach({
      on: [AgendaModuleActions.enterUnloadedDate],
      until: [
        AgendaModuleActions.enterPage,
        AgendaModuleActions.leavePage,
        AgendaModuleApiActions.fetchModuleDataFailure,
      ],
      key: ({ date }) => date,
      read: ({ date }, appName) =>
        this.readDay(appName, date).pipe(
          map((sessions) => AgendaModuleApiActions.fetchSessionsForDateSuccess({ date, sessions })),
        ),
      failure: ({ error }, { date }) => AgendaModuleApiActions.fetchSessionsForDateFailure({ date, error }),
    }),
  );

  readonly fetchSearchedSessions$ = createEffect(() =>
    readLatest({
      on: [AgendaModuleActions.submitSearch],
      until: [AgendaModuleActions.enterPage, AgendaModuleActions.leavePage],
      read: ({ searchTerm }, appName) =>
        searchTerm
          ? this.api
              .getSessionsForSearch(appName, this.state().moduleId, searchTerm)
              .pipe(map((sessions) => AgendaModuleApiActions.fetchSessionsForSearchSuccess({ sessions })))
          : EMPTY,
      failure: AgendaModuleApiActions.fetchSessionsForSearchFailure,
    }),
  );

  readonly sessionExpanded$ = createEffect(() =>
    readEach({
      on: [AgendaModuleActions.sessionExpanded],
      until: [AgendaModuleActions.enterPage, AgendaModuleActions.leavePage],
      key: ({ sessionId }) => sessionId,
      read: ({ sessionId }, appName) =>
        this.state().expandedSessions[sessionId]
          ? EMPTY
          : this.api
              .getExpandedSession(appName, this.state().moduleId, sessionId)
              .pipe(map((expandedSession) => AgendaModuleApiActions.fetchExpandedSessionSuccess({ expandedSession }))),
      failure: AgendaModuleApiActions.fetchExpandedSessionFailure,
    }),
  );

  readonly toggleSchedule$ = createEffect(() =>
    write({
      on: [AgendaModuleActions.toggleAttendingSession],
      key: ({ sessionId }) => sessionId,
      queue: this.scheduleService.writes,
      send: ({ sessionId }) =>
        this.scheduleService
          .toggle(this.findSession(sessionId) ?? { id: sessionId }, ScheduleToggleViewEnum.Module, (isInSchedule) =>
            // Asks before removing a session with limited places, because the user might not get the place back.
            isInSchedule && this.findSession(sessionId)?.capacity
              ? this.dialogs.showConfirm(REMOVE_CONFIRMATION).pipe(takeUntil(this.visitEnded$))
              : of(true),
          )
          .pipe(
            // Ends the busy state of the session's ticket button if the user has cancelled the dialog or left the page.
            defaultIfEmpty(
              AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view: ScheduleToggleViewEnum.Module }),
            ),
          ),
      failure: ({ error }, { sessionId }) =>
        AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view: ScheduleToggleViewEnum.Module, error }),
    }),
  );

  readonly endScheduleNotification$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaScheduleApiActions.toggleScheduleSuccess),
      filter(({ view }) => view === ScheduleToggleViewEnum.Module),
      debounceTime(SCHEDULE_NOTIFICATION_DURATION_MS),
      map(() => AgendaModuleActions.endScheduleNotification()),
    ),
  );

  readonly navigateToSession$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.clickSession),
      map(({ sessionId }) => goToSession(this.state().moduleId, sessionId)),
    ),
  );

  readonly downloadICal$ = createSideEffect([AgendaModuleActions.iCalDownload], () => {
    const { tab, moduleId } = this.state();
    const path = tab === AgendaTabEnum.Schedule ? AGENDA_API_PATHS.iCal(moduleId) : AGENDA_API_PATHS.iCalPersonal;
    void this.downloads.download(API_URLS.fullUrl(this.appName(), path));
  });

  private findSession(sessionId: number): SessionListItem | undefined {
    const { dateStates, search } = this.state();
    return [search, ...Object.values(dateStates)]
      .flatMap(({ sessions }) => sessions)
      .find(({ id }) => id === sessionId);
  }

  private daysKey(moduleId: number): string {
    return START_STORAGE_KEYS.firstRequests(this.appName(), moduleId);
  }

  private reload(appName: string, module$: Observable<AgendaModuleSettings>): Observable<Action> {
    return module$.pipe(
      switchMap((module) => {
        const days = localDaysOf(module.utc_start_times);
        return this.readVisibleSessions(appName, days).pipe(
          map((visible) => AgendaModuleApiActions.reloadSuccess({ module, days, ...visible })),
        );
      }),
    );
  }

  private readVisibleSessions(appName: string, days: number[]): Observable<VisibleSessions> {
    const { currentDate, moduleId, searchTerm } = this.state();
    const date = initialDay(days, this.visibleDay());
    const read$ = defer(() =>
      forkJoin({
        sessions: date === undefined ? of([]) : this.readDay(appName, date),
        searchResults: searchTerm ? this.api.getSessionsForSearch(appName, moduleId, searchTerm) : of(undefined),
      }),
    );
    return this.scheduleService.writes.readUpToDate(read$).pipe(
      switchMap((results) =>
        // If the user has selected another day or changed the search during the request, fetches the sessions again.
        currentDate === this.state().currentDate && searchTerm === this.state().searchTerm
          ? of({ date, ...results })
          : this.readVisibleSessions(appName, days),
      ),
    );
  }

  private readDay(appName: string, date: number): Observable<SessionListItem[]> {
    return this.api.getSessionsForDateRange(appName, this.state().moduleId, ...dayRange(date));
  }
}

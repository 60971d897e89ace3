import { inject, Injectable } from '@angular/core';
import { API_URLS } from '@core/api/api-urls';
import { AlertArrivalsService } from '@core/alerts/alert-arrivals.service';
import { injectAppName } from '@core/app-core/current-app-name';
import { DialogService } from '@core/dialogs/dialog.service';
import { DownloadService } from '@core/links/download.service';
import { readEach, readLatest } from '@core/loading/read-latest';
import { readLive } from '@core/loading/read-live';
import { START_RECORDS } from '@core/storage/start-records';
import { StorageService } from '@core/storage/storage.service';
import { doOn } from '@core/store/do-on';
import { filterNotNull } from '@core/streams/filter-not-null';
import { write } from '@core/writing/write';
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
import { injectDayOnShow } from './day-on-show';
import { REMOVE_QUESTION, ScheduleService } from './schedule.service';
import type { SessionListItem } from './session.model';

const SCHEDULE_NOTIFICATION_MS = 1000;

interface SessionsOnShow {
  date?: number;
  sessions: SessionListItem[];
  found?: SessionListItem[];
}

@Injectable()
export class AgendaModuleEffects {
  private readonly actions$ = inject(Actions);
  private readonly alerts = inject(AlertArrivalsService);
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly dialogs = inject(DialogService);
  private readonly downloads = inject(DownloadService);
  private readonly schedule = inject(ScheduleService);
  private readonly storage = inject(StorageService);
  private readonly state = inject(Store).selectSignal(AgendaModuleSelectors.selectState);

  private readonly dayOnShow = injectDayOnShow(AgendaModuleSelectors.selectCurrentDate);
  private readonly left$ = this.actions$.pipe(ofType(AgendaModuleActions.enterPage, AgendaModuleActions.leavePage));

  /**
   * Asks for the sessions together with the module. It stands before the module's read, whose answer may be there at once,
   * or that would ask for the same day.
   */
  readonly enterLikelyDay$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.enterPage),
      map(({ moduleId, query }) => likelyDay(this.storage.getFromStorage(this.daysKey(moduleId)), query.date)),
      filterNotNull(),
      map((date) => AgendaModuleActions.enterUnloadedDate({ date })),
    ),
  );

  /**
   * Reads what is on show again once the phone has slept, and after an alert: sessions may have moved to other rooms,
   * times and days.
   */
  readonly fetchModuleData$ = createEffect(() =>
    readLive({
      on: [AgendaModuleActions.enterPage],
      until: [AgendaModuleActions.leavePage],
      changes: () => this.alerts.sessionsMayDiffer$,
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
        // A hall hears an alert at once, so each phone asks only for the sessions on show.
        if (alerts.length > 0 && module) return this.reload(appName, of(module));
        // Seconds after the first read, only the joining of the channel leads here. No message tells of sessions, so none
        // was missed, and nothing needs to be read again.
        return isJustRead ? EMPTY : this.reload(appName, this.api.getAgendaModule(appName, moduleId));
      },
      failure: AgendaModuleApiActions.fetchModuleDataFailure,
    }),
  );

  readonly noteDays$ = doOn(
    [AgendaModuleApiActions.fetchModuleDataSuccess, AgendaModuleApiActions.reloadSuccess],
    ({ days }) => this.storage.setStorageItem(this.daysKey(this.state().moduleId), days),
  );

  /** A day is fetched when it is first shown, and again when it is shown after a failure. */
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
      queue: this.schedule.writes,
      send: ({ sessionId }) =>
        this.schedule
          .toggle(this.findSession(sessionId) ?? { id: sessionId }, ScheduleToggleViewEnum.Module, (isInSchedule) =>
            // Whoever gives up one of few places may not get it back.
            isInSchedule && this.findSession(sessionId)?.capacity
              ? this.dialogs.showConfirm(REMOVE_QUESTION).pipe(takeUntil(this.left$))
              : of(true),
          )
          .pipe(
            // The user has kept the session.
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
      debounceTime(SCHEDULE_NOTIFICATION_MS),
      map(() => AgendaModuleActions.endScheduleNotification()),
    ),
  );

  readonly navigateToSession$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.clickSession),
      map(({ sessionId }) => goToSession(this.state().moduleId, sessionId)),
    ),
  );

  readonly downloadICal$ = doOn([AgendaModuleActions.iCalDownload], () => {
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
    return START_RECORDS.firstRequests(this.appName(), moduleId);
  }

  private reload(appName: string, module$: Observable<AgendaModuleSettings>): Observable<Action> {
    return module$.pipe(
      switchMap((module) => {
        const days = localDaysOf(module.utc_start_times);
        return this.readOnShow(appName, days).pipe(
          map((shown) => AgendaModuleApiActions.reloadSuccess({ module, days, ...shown })),
        );
      }),
    );
  }

  private readOnShow(appName: string, days: number[]): Observable<SessionsOnShow> {
    const { currentDate, moduleId, searchTerm } = this.state();
    const date = initialDay(days, this.dayOnShow());
    const read$ = defer(() =>
      forkJoin({
        sessions: date === undefined ? of([]) : this.readDay(appName, date),
        found: searchTerm ? this.api.getSessionsForSearch(appName, moduleId, searchTerm) : of(undefined),
      }),
    );
    return this.schedule.writes.upToDate(read$).pipe(
      switchMap((sets) =>
        // If the user has gone on to another day or search meanwhile, that one is read instead.
        currentDate === this.state().currentDate && searchTerm === this.state().searchTerm
          ? of({ date, ...sets })
          : this.readOnShow(appName, days),
      ),
    );
  }

  private readDay(appName: string, date: number): Observable<SessionListItem[]> {
    return this.api.getSessionsForDateRange(appName, this.state().moduleId, ...dayRange(date));
  }
}

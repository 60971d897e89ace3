import { inject, Injectable } from '@angular/core';
import { API_URLS } from '@core/api/api-urls';
import { injectAppName } from '@core/app-core/current-app-name';
import { DownloadService } from '@core/links/download.service';
import { toastFailures } from '@core/notifications/toast-failures';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mapResponse } from '@ngrx/operators';
import { Store } from '@ngrx/store';
import { debounceTime, EMPTY, filter, map, mergeMap, switchMap, takeUntil, tap } from 'rxjs';
import { AGENDA_API_PATHS, AgendaApiService } from './agenda-api.service';
import { dayRange, firstDayFromToday, localDaysOf } from './agenda-days';
import { goToSession } from './agenda-navigation';
import { AgendaModuleActions, AgendaModuleApiActions, AgendaScheduleApiActions } from './agenda.actions';
import { AgendaTabEnum, ScheduleToggleViewEnum } from './agenda.model';
import { AgendaModuleSelectors } from './agenda.selectors';
import { ScheduleService } from './schedule.service';

const SCHEDULE_NOTIFICATION_MS = 1000;

@Injectable()
export class AgendaModuleEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly downloads = inject(DownloadService);
  private readonly schedule = inject(ScheduleService);
  private readonly state = inject(Store).selectSignal(AgendaModuleSelectors.selectState);
  private readonly visitEnded$ = this.actions$.pipe(
    ofType(AgendaModuleActions.enterPage, AgendaModuleActions.leavePage),
  );

  readonly fetchModuleData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.enterPage),
      switchMap(({ moduleId, query }) =>
        this.api.getAgendaModule(this.appName(), moduleId).pipe(
          mapResponse({
            next: (module) => {
              const days = localDaysOf(module.utc_start_times);
              const initialDate = days.find((day) => day === query.date) ?? firstDayFromToday(days) ?? days.at(-1);
              return AgendaModuleApiActions.fetchModuleDataSuccess({ module, days, initialDate });
            },
            error: (error) => AgendaModuleApiActions.fetchModuleDataFailure({ error }),
          }),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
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
    this.actions$.pipe(
      ofType(AgendaModuleActions.enterUnloadedDate),
      mergeMap(({ date }) =>
        this.api.getSessionsForDateRange(this.appName(), this.state().moduleId, ...dayRange(date)).pipe(
          mapResponse({
            next: (sessions) => AgendaModuleApiActions.fetchSessionsForDateSuccess({ date, sessions }),
            error: (error) => AgendaModuleApiActions.fetchSessionsForDateFailure({ date, error }),
          }),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
  );

  readonly fetchSearchedSessions$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.submitSearch),
      switchMap(({ searchTerm }) =>
        (searchTerm ? this.api.getSessionsForSearch(this.appName(), this.state().moduleId, searchTerm) : EMPTY).pipe(
          mapResponse({
            next: (sessions) => AgendaModuleApiActions.fetchSessionsForSearchSuccess({ sessions }),
            error: (error) => AgendaModuleApiActions.fetchSessionsForSearchFailure({ error }),
          }),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
  );

  readonly sessionExpanded$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.sessionExpanded),
      filter(({ sessionId }) => !this.state().expandedSessions[sessionId]),
      exhaustMapBy(
        ({ sessionId }) => sessionId,
        ({ sessionId }) =>
          this.api.getExpandedSession(this.appName(), this.state().moduleId, sessionId).pipe(
            mapResponse({
              next: (expandedSession) => AgendaModuleApiActions.fetchExpandedSessionSuccess({ expandedSession }),
              error: (error) => AgendaModuleApiActions.fetchExpandedSessionFailure({ error }),
            }),
            takeUntil(this.visitEnded$),
          ),
      ),
    ),
  );

  readonly failureToast$ = toastFailures(
    AgendaModuleApiActions.fetchModuleDataFailure,
    AgendaModuleApiActions.fetchSessionsForDateFailure,
    AgendaModuleApiActions.fetchSessionsForSearchFailure,
    AgendaModuleApiActions.fetchExpandedSessionFailure,
  );

  /** A write: it outlives the page. */
  readonly toggleSchedule$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.toggleAttendingSession),
      exhaustMapBy(
        ({ sessionId }) => sessionId,
        ({ sessionId }) => this.schedule.toggle(sessionId, ScheduleToggleViewEnum.Module),
      ),
    ),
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

  readonly downloadICal$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaModuleActions.iCalDownload),
        tap(() => {
          const { tab, moduleId } = this.state();
          const path = tab === AgendaTabEnum.Schedule ? AGENDA_API_PATHS.iCal(moduleId) : AGENDA_API_PATHS.iCalPersonal;
          void this.downloads.download(API_URLS.fullUrl(this.appName(), path));
        }),
      ),
    { dispatch: false },
  );
}

import { inject, Injectable } from '@angular/core';
import { API_URLS } from '@core/api/http/api-urls';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { injectAppName } from '@core/app/current-app-name';
import { DownloadService } from '@core/content/links/download.service';
import { readEach, readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { IncomingAlertsService } from '@core/data/realtime/incoming-alerts.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { startOfLocalDay } from '@core/util/time/local-day';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, map, merge, of, switchMap, type Observable } from 'rxjs';
import { AgendaApiService } from '../../data/agenda-api.service';
import { dayRange, localDaysOf } from '../../data/agenda-days';
import { goToSession } from '../../data/agenda-navigation';
import { AGENDA_API_PATHS } from '../../data/agenda-requests';
import { injectVisibleDay } from '../../data/visible-day';
import { initialScheduleDay } from './initial-schedule-day';
import { PersonalAgendaApiService } from './personal-agenda-api.service';
import { PersonalAgendaApiActions, PersonalAgendaPageActions } from './personal-agenda.actions';
import { personalAgendaFeature } from './personal-agenda.reducer';

/**
 * Matches the notifications after which the schedule reloads, because a meeting has changed. Excludes the start of a
 * meeting, which doesn't change the schedule, but would make all the meeting's attendees reload simultaneously.
 */
const MEETING_CHANGE_EVENT = /^pvbookings_(invite_(accepted|declined)|meeting_(updated|cancelled))$/;

@Injectable()
export class PersonalAgendaEffects {
  private readonly actions$ = inject(Actions);
  private readonly agendaApi = inject(AgendaApiService);
  private readonly ably = inject(AblyMessagingService);
  private readonly alerts = inject(IncomingAlertsService);
  private readonly api = inject(PersonalAgendaApiService);
  private readonly appName = injectAppName();
  private readonly downloads = inject(DownloadService);
  private readonly currentDate = inject(Store).selectSignal(personalAgendaFeature.selectCurrentDate);
  private readonly expandedSessions = inject(Store).selectSignal(personalAgendaFeature.selectExpandedSessions);

  private readonly visibleDay = injectVisibleDay(personalAgendaFeature.selectCurrentDate);

  readonly getPersonalAgendaPageData$ = createEffect(() =>
    readLive({
      on: [PersonalAgendaPageActions.enterPage],
      until: [PersonalAgendaPageActions.leavePage],
      isUnannounced: true,
      changes: () =>
        merge(
          this.ably
            .getPrivateEventStream<NotificationRecord>('notification_created')
            .pipe(filter(({ event_type }) => MEETING_CHANGE_EVENT.test(event_type))),
          this.alerts.sessionsMayHaveChanged$,
        ),
      read: ({ activeDate }, appName) => this.readPage(appName, (dates) => initialScheduleDay(dates, activeDate)),
      reload: (_, appName) => {
        const date = this.currentDate();
        return this.readPage(appName, (dates) => this.visibleDay() ?? initialScheduleDay(dates)).pipe(
          filter(() => this.currentDate() === date),
        );
      },
      failure: PersonalAgendaApiActions.getPersonalAgendaPageDataFailure,
    }),
  );

  readonly getSessionsForDate$ = createEffect(() =>
    readLatest({
      on: [PersonalAgendaPageActions.getSessionsForDate],
      until: [PersonalAgendaPageActions.leavePage],
      read: ({ date }, appName) =>
        this.api
          .getScheduledItems(appName, ...dayRange(date))
          .pipe(map((items) => PersonalAgendaApiActions.getSessionsForDateSuccess({ date, items }))),
      failure: PersonalAgendaApiActions.getSessionsForDateFailure,
    }),
  );

  readonly sessionExpanded$ = createEffect(() =>
    readEach({
      on: [PersonalAgendaPageActions.sessionExpanded],
      until: [PersonalAgendaPageActions.leavePage],
      key: ({ sessionId }) => sessionId,
      read: ({ moduleId, sessionId }, appName) =>
        this.expandedSessions()[sessionId]
          ? EMPTY
          : this.agendaApi
              .getExpandedSession(appName, moduleId, sessionId)
              .pipe(
                map((expandedSession) => PersonalAgendaApiActions.fetchExpandedSessionSuccess({ expandedSession })),
              ),
      failure: PersonalAgendaApiActions.fetchExpandedSessionFailure,
    }),
  );

  readonly navigateToItem$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PersonalAgendaPageActions.goToItem),
      map(({ item: { session } }) =>
        session
          ? goToSession(session.module_id, session.id)
          : NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.meetings] }),
      ),
    ),
  );

  readonly downloadSessionsIcal$ = createSideEffect(
    [PersonalAgendaPageActions.downloadSessionsIcal],
    () => void this.downloads.download(API_URLS.fullUrl(this.appName(), AGENDA_API_PATHS.iCalPersonal)),
  );

  private readPage(appName: string, selectDate: (dates: number[]) => number | undefined): Observable<Action> {
    return this.api.getSessionDates(appName).pipe(
      map(localDaysOf),
      switchMap((dates) => {
        const date = selectDate(dates);
        if (date === undefined) return of({ dates, date: +startOfLocalDay(Date.now()), items: [] });
        return this.api.getScheduledItems(appName, ...dayRange(date)).pipe(map((items) => ({ dates, date, items })));
      }),
      map(PersonalAgendaApiActions.getPersonalAgendaPageDataSuccess),
    );
  }
}

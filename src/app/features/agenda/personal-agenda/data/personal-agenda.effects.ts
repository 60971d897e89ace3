import { inject, Injectable } from '@angular/core';
import { API_URLS } from '@core/api/api-urls';
import { injectAppName } from '@core/app-core/current-app-name';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { DownloadService } from '@core/links/download.service';
import { toastFailures } from '@core/notifications/toast-failures';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { startOfLocalDay } from '@core/time/local-day';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mapResponse } from '@ngrx/operators';
import { Store } from '@ngrx/store';
import { filter, map, of, switchMap, takeUntil, tap } from 'rxjs';
import { AGENDA_API_PATHS, AgendaApiService } from '../../data/agenda-api.service';
import { dayRange, localDaysOf } from '../../data/agenda-days';
import { goToSession } from '../../data/agenda-navigation';
import { openingDay } from './opening-day';
import { PersonalAgendaApiService } from './personal-agenda-api.service';
import { PersonalAgendaApiActions, PersonalAgendaPageActions } from './personal-agenda.actions';
import { personalAgendaFeature } from './personal-agenda.reducer';

@Injectable()
export class PersonalAgendaEffects {
  private readonly actions$ = inject(Actions);
  private readonly agendaApi = inject(AgendaApiService);
  private readonly api = inject(PersonalAgendaApiService);
  private readonly appName = injectAppName();
  private readonly downloads = inject(DownloadService);
  private readonly expandedSessions = inject(Store).selectSignal(personalAgendaFeature.selectExpandedSessions);
  private readonly visitEnded$ = this.actions$.pipe(ofType(PersonalAgendaPageActions.leavePage, ...LOGIN_ENDED));

  readonly getPersonalAgendaPageData$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PersonalAgendaPageActions.enterPage),
      switchMap(({ activeDate }) =>
        this.api.getSessionDates(this.appName()).pipe(
          map(localDaysOf),
          switchMap((dates) => {
            const date = openingDay(dates, activeDate);
            if (date === undefined) return of({ dates, date: +startOfLocalDay(Date.now()), items: [] });
            return this.getItems(date).pipe(map((items) => ({ dates, date, items })));
          }),
          mapResponse({
            next: (data) => PersonalAgendaApiActions.getPersonalAgendaPageDataSuccess(data),
            error: (error) => PersonalAgendaApiActions.getPersonalAgendaPageDataFailure({ error }),
          }),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
  );

  readonly getSessionsForDate$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PersonalAgendaPageActions.getSessionsForDate),
      switchMap(({ date }) =>
        this.getItems(date).pipe(
          mapResponse({
            next: (items) => PersonalAgendaApiActions.getSessionsForDateSuccess({ date, items }),
            error: (error) => PersonalAgendaApiActions.getSessionsForDateFailure({ error }),
          }),
          takeUntil(this.visitEnded$),
        ),
      ),
    ),
  );

  readonly sessionExpanded$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PersonalAgendaPageActions.sessionExpanded),
      filter(({ sessionId }) => !this.expandedSessions()[sessionId]),
      exhaustMapBy(
        ({ sessionId }) => sessionId,
        ({ moduleId, sessionId }) =>
          this.agendaApi.getExpandedSession(this.appName(), moduleId, sessionId).pipe(
            mapResponse({
              next: (expandedSession) => PersonalAgendaApiActions.fetchExpandedSessionSuccess({ expandedSession }),
              error: (error) => PersonalAgendaApiActions.fetchExpandedSessionFailure({ error }),
            }),
            takeUntil(this.visitEnded$),
          ),
      ),
    ),
  );

  readonly failureToast$ = toastFailures(
    PersonalAgendaApiActions.getPersonalAgendaPageDataFailure,
    PersonalAgendaApiActions.getSessionsForDateFailure,
    PersonalAgendaApiActions.fetchExpandedSessionFailure,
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

  readonly downloadSessionsIcal$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(PersonalAgendaPageActions.downloadSessionsIcal),
        tap(() => void this.downloads.download(API_URLS.fullUrl(this.appName(), AGENDA_API_PATHS.iCalPersonal))),
      ),
    { dispatch: false },
  );

  private getItems(date: number) {
    return this.api.getScheduledItems(this.appName(), ...dayRange(date));
  }
}

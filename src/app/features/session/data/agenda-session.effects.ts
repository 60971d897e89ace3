import { inject, Injectable } from '@angular/core';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BreakpointService } from '@core/breakpoints/breakpoint.service';
import { readLatest } from '@core/loading/read-latest';
import { NavigationHistoryService } from '@core/navigation-history/navigation-history.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { AgendaApiService } from '@features/agenda/data/agenda-api.service';
import { AgendaSharedFacadeService } from '@features/agenda/data/agenda-shared-facade.service';
import { AGENDA_ANALYTICS_KEYS, ScheduleToggleViewEnum } from '@features/agenda/data/agenda.model';
import { ScheduleService } from '@features/agenda/data/schedule.service';
import { DocumentsService } from '@features/media/documents/data/documents.service';
import { LARGE_SCREEN } from '@features/session-content/ui/session-layout';
import { SessionTabEnum } from '@features/session-content/ui/session-tab.model';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { forkJoin, map, of, switchMap, takeUntil, tap, type Observable } from 'rxjs';
import { AgendaApiActions, AgendaSessionActions } from './agenda-session.actions';
import { AgendaService } from './agenda.service';
import { interactionTabs } from './session-rules';

@Injectable()
export class AgendaSessionEffects {
  private readonly actions$ = inject(Actions);
  private readonly agenda = inject(AgendaService);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(AgendaApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly documents = inject(DocumentsService);
  private readonly history = inject(NavigationHistoryService);
  private readonly schedule = inject(ScheduleService);
  private readonly shared = inject(AgendaSharedFacadeService);
  private readonly left$ = this.actions$.pipe(ofType(AgendaSessionActions.leavePage));

  readonly fetchData$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionActions.enterPage],
      until: [AgendaSessionActions.leavePage],
      read: ({ moduleId, sessionId }, appName) =>
        forkJoin({
          session: this.api.getFullSession(appName, moduleId, sessionId),
          module: this.api.getAgendaModule(appName, moduleId),
        }).pipe(map(AgendaApiActions.fetchSessionPageSuccess)),
      failure: AgendaApiActions.fetchSessionPageFailure,
      quiet: true,
    }),
  );

  readonly pageAnalytics$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaSessionActions.enterPage),
        tap(({ sessionId }) =>
          this.analytics.emit(this.analyticsOptions.viewPage(AGENDA_ANALYTICS_KEYS.sessionPage, sessionId)),
        ),
      ),
    { dispatch: false },
  );

  /** A large screen has no Content tab, so the choice is made again each time that the window crosses that width. */
  readonly goToInitialTab$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaApiActions.fetchSessionPageSuccess),
      switchMap(({ session }) =>
        this.breakpoints.matches(LARGE_SCREEN).pipe(
          map((isLarge) => (isLarge ? (interactionTabs(session)[0] ?? null) : SessionTabEnum.Content)),
          takeUntil(this.left$),
        ),
      ),
      map((newTab) => AgendaSessionActions.changeTab({ newTab })),
    ),
  );

  readonly toggleSchedule$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.toggleSchedule),
      concatLatestFrom(() => [this.authentication.getAuthenticatedPerson(), this.shared.getPersonalAgenda()]),
      exhaustMapBy(
        ([{ session }]) => session.id,
        ([{ session }, person, personalAgenda]) => {
          // A visitor is not asked twice: the toggle itself offers them the login.
          const confirmed$: Observable<unknown> = person
            ? this.agenda.showScheduleDialog(personalAgenda.includes(session.id))
            : of(true);
          return confirmed$.pipe(
            takeUntil(this.left$),
            switchMap(() => this.schedule.toggle(session.id, ScheduleToggleViewEnum.Session)),
          );
        },
      ),
    ),
  );

  readonly goToPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaSessionActions.openPerson),
      tap(({ personId }) => this.analytics.emit(this.analyticsOptions.clickItem('people_list_item', personId))),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );

  readonly openDocument$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaSessionActions.openDocument),
        tap(({ document }) => void this.documents.openDocument(document.id, document.link)),
      ),
    { dispatch: false },
  );

  readonly leaveSession$ = createEffect(() =>
    this.actions$.pipe(ofType(AgendaSessionActions.leaveSession), this.history.backOrHome()),
  );
}

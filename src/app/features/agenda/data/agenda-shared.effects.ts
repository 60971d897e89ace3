import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LiveReader } from '@core/data/loading/live-reader.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { defer, distinctUntilChanged, EMPTY, map, of, switchMap, throttleTime, type Observable } from 'rxjs';
import { AgendaActions, AgendaModuleActions } from './agenda.actions';
import { ScheduleService } from './schedule.service';

/** Limits the reloads of the schedule, because a user who browses the sessions opens many pages in a row. */
const MIN_RELOAD_INTERVAL_MS = 10_000;

@Injectable()
export class AgendaSharedEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly reader = inject(LiveReader);
  private readonly router = inject(Router);
  private readonly scheduleService = inject(ScheduleService);

  /**
   * Emits when a page that uses the user's schedule opens. Ignores the first page after startup, because the schedule
   * has only just been loaded with the person's record.
   */
  private readonly pageOpened$ = inject(FirstRenderService).settled$.pipe(
    switchMap(() => this.actions$.pipe(ofType(AgendaModuleActions.enterPage, AgendaActions.fetchPersonalAgenda))),
    throttleTime(MIN_RELOAD_INTERVAL_MS),
  );

  readonly syncPersonalAgenda$ = createEffect(() =>
    this.authentication.getAuthenticatedPerson().pipe(
      map((person) => person?.personal_agenda),
      // Ignores changes to the person's other fields. Otherwise, they would reset the schedule to `personal_agenda`,
      // which may be out of date: the user's changes to the schedule are stored only in the agenda's state.
      distinctUntilChanged(),
      switchMap((personalAgenda) => (personalAgenda ? this.keepUpToDate(personalAgenda) : of([]))),
      map((personalAgenda) => AgendaActions.fetchPersonalAgendaSuccess({ personalAgenda })),
    ),
  );

  /**
   * Reloads the person when a page that uses the schedule opens or becomes visible again, because the server sends no
   * realtime message about changes from another device. Stores only the schedule, because a new person in the store
   * would cause many other requests.
   */
  private keepUpToDate(personalAgenda: number[]): Observable<number[]> {
    const person$ = defer(() => this.api.getAuthenticatedPerson(this.appName()));
    return this.reader.watchRecord({
      changes$: this.pageOpened$,
      isUnannounced: true,
      read: () => of(personalAgenda),
      reload: () =>
        this.isAgendaOpen()
          ? this.scheduleService.writes.readUpToDate(person$).pipe(map((person) => person.personal_agenda))
          : EMPTY,
      failure: () => [],
    });
  }

  private isAgendaOpen(): boolean {
    return this.router.url.includes(`/${MODULE_ROUTE_PATHS.agenda}`);
  }
}

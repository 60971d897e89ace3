import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { FirstPageService } from '@core/loading/first-page.service';
import { LiveReader } from '@core/loading/live-reader.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { defer, distinctUntilChanged, EMPTY, map, of, switchMap, throttleTime, type Observable } from 'rxjs';
import { AgendaActions, AgendaModuleActions } from './agenda.actions';
import { ScheduleService } from './schedule.service';

/** Whoever looks through the sessions opens one after the other. */
const OPENED_TOGETHER_MS = 10_000;

@Injectable()
export class AgendaSharedEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly reader = inject(LiveReader);
  private readonly router = inject(Router);
  private readonly schedule = inject(ScheduleService);

  /** At the start, the record has only just been read. */
  private readonly opened$ = inject(FirstPageService).settled$.pipe(
    switchMap(() => this.actions$.pipe(ofType(AgendaModuleActions.enterPage, AgendaActions.fetchPersonalAgenda))),
    throttleTime(OPENED_TOGETHER_MS),
  );

  readonly followPerson$ = createEffect(() =>
    this.authentication.getAuthenticatedPerson().pipe(
      map((person) => person?.personal_agenda),
      // When another field of the person changes, their record still has the schedule as it was last fetched. Taking
      // that would undo what the user has added or removed since.
      distinctUntilChanged(),
      switchMap((personalAgenda) => (personalAgenda ? this.keepUpToDate(personalAgenda) : of([]))),
      map((personalAgenda) => AgendaActions.fetchPersonalAgendaSuccess({ personalAgenda })),
    ),
  );

  /**
   * Reads the person again as a page with the schedule opens, and when it is seen again, since the server sends no
   * message when the user changes the schedule on another device. Only the schedule is taken from the answer: a new
   * person in the store would make much else load again.
   */
  private keepUpToDate(personalAgenda: number[]): Observable<number[]> {
    const person$ = defer(() => this.api.getAuthenticatedPerson(this.appName()));
    return this.reader.follow({
      changes$: this.opened$,
      isUnannounced: true,
      read: () => of(personalAgenda),
      reload: () =>
        this.isOnShow() ? this.schedule.writes.upToDate(person$).pipe(map((person) => person.personal_agenda)) : EMPTY,
      failure: () => [],
    });
  }

  private isOnShow(): boolean {
    return this.router.url.includes(`/${MODULE_ROUTE_PATHS.agenda}`);
  }
}

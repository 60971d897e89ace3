import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LiveReader } from '@core/loading/live-reader.service';
import { MODULE_ROUTE_PATHS } from '@core/routing/route-paths';
import { createEffect } from '@ngrx/effects';
import { defer, distinctUntilChanged, map, NEVER, of, switchMap, type Observable } from 'rxjs';
import { AgendaActions } from './agenda.actions';
import { ScheduleService } from './schedule.service';

@Injectable()
export class AgendaSharedEffects {
  private readonly api = inject(AuthenticationApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly reader = inject(LiveReader);
  private readonly router = inject(Router);
  private readonly schedule = inject(ScheduleService);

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
   * Reads the person again once the phone has slept, since the server sends no message when the user changes the
   * schedule on another device. Only the schedule is taken from the answer: a new person in the store would make much
   * else load again.
   */
  private keepUpToDate(personalAgenda: number[]): Observable<number[]> {
    const person$ = defer(() => this.api.getAuthenticatedPerson(this.appName()));
    return this.reader.follow({
      changes$: NEVER,
      isReadAtStart: true,
      seenIn: () => (this.router.url.includes(`/${MODULE_ROUTE_PATHS.agenda}`) ? 'page' : 'frame'),
      read: () => of(personalAgenda),
      reload: () => this.schedule.writes.upToDate(person$).pipe(map((person) => person.personal_agenda)),
      failure: () => [],
    });
  }
}

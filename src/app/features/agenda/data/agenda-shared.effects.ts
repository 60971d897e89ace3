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
      // A change to another field brings the list as it was last fetched, which would undo the toggles since.
      distinctUntilChanged(),
      switchMap((personalAgenda) => (personalAgenda ? this.keepUpToDate(personalAgenda) : of([]))),
      map((personalAgenda) => AgendaActions.fetchPersonalAgendaSuccess({ personalAgenda })),
    ),
  );

  /**
   * Nobody is told what its user does on another device, so the record is read again on waking. Only the list is taken
   * from it: much else hangs on the record that the app holds, and would load anew.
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

import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { mapResponse } from '@ngrx/operators';
import type { Action } from '@ngrx/store';
import { combineLatest, defaultIfEmpty, of, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { AgendaApiService } from './agenda-api.service';
import { AgendaSharedFacadeService } from './agenda-shared-facade.service';
import { AgendaScheduleApiActions } from './agenda.actions';
import type { ScheduleToggleView } from './agenda.model';

/** Changes the user's schedule, for the effects of any page that has a button for it. */
@Service()
export class ScheduleService {
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly shared = inject(AgendaSharedFacadeService);

  /** Adds the session or takes it out, and gives the action that says how it went. */
  toggle(sessionId: number, view: ScheduleToggleView): Observable<Action> {
    return combineLatest([this.authentication.getAuthenticatedPerson(), this.shared.getPersonalAgenda()]).pipe(
      take(1),
      switchMap(([person, personalAgenda]) => {
        if (person) return this.send(sessionId, view, !personalAgenda.includes(sessionId));
        void this.loginPrompt.showPrompt('AUTHENTICATION_LOGIN_PROMPT');
        return of(AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view }));
      }),
    );
  }

  private send(sessionId: number, view: ScheduleToggleView, attending: boolean): Observable<Action> {
    const request$ = attending
      ? this.api.addSessionToSchedule(this.appName(), sessionId)
      : this.api.removeSessionFromSchedule(this.appName(), sessionId);
    return request$.pipe(
      mapResponse({
        next: (places) => AgendaScheduleApiActions.toggleScheduleSuccess({ sessionId, view, attending, places }),
        error: (error) => AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view, error }),
      }),
      // A late answer must not reach the schedule of whoever uses the device next.
      takeUntil(this.authentication.loginEnded$),
      defaultIfEmpty(AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view })),
    );
  }
}

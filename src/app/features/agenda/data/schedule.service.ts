import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { ToastService } from '@core/notifications/toast.service';
import { sendOrFind } from '@core/writing/send-or-find';
import { WriteQueue } from '@core/writing/write-queue';
import { Store, type Action } from '@ngrx/store';
import { map, of, switchMap, tap, type Observable } from 'rxjs';
import { AgendaApiService } from './agenda-api.service';
import { AgendaScheduleApiActions } from './agenda.actions';
import type { ScheduleToggleView } from './agenda.model';
import { selectPersonalAgenda } from './agenda.selectors';
import type { SessionPlaces } from './session.model';

/** Asked before a session leaves the schedule. */
export const REMOVE_QUESTION = {
  title: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_HEADER',
  message: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE',
  confirmText: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_BTN',
};

/** Adds sessions to the user's schedule and takes them out, for every page that has a button for it. */
@Service()
export class ScheduleService {
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly peopleApi = inject(AuthenticationApiService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly personalAgenda = inject(Store).selectSignal(selectPersonalAgenda);
  private readonly toast = inject(ToastService);

  /** The agenda and the session page share this queue, so that a session is not changed on both at the same time. */
  readonly writes = new WriteQueue();

  /**
   * Adds the session, or takes it out if it is in the schedule, once `confirm` has emitted. A visitor who is not logged
   * in is offered the login instead.
   */
  toggle(
    { id: sessionId, title }: { id: number; title?: string },
    view: ScheduleToggleView,
    confirm: (isInSchedule: boolean) => Observable<unknown> = of,
  ): Observable<Action> {
    if (!this.person()) {
      void this.loginPrompt.showPrompt('AUTHENTICATION_LOGIN_PROMPT');
      return of(AgendaScheduleApiActions.toggleScheduleFailure({ sessionId, view }));
    }
    const attending = !this.personalAgenda().includes(sessionId);
    return confirm(!attending).pipe(
      switchMap(() =>
        sendOrFind(
          attending
            ? this.api.addSessionToSchedule(this.appName(), sessionId)
            : this.api.removeSessionFromSchedule(this.appName(), sessionId),
          this.findPlaces(sessionId, attending),
        ),
      ),
      // Whoever chooses one session after the other wants to see the next.
      tap(() => {
        const message = attending ? 'AGENDA_TOAST_ADDED' : 'AGENDA_TOAST_REMOVED';
        this.toast.success(message, { duration: 2000, actionAriaLabel: title });
      }),
      map((places) => AgendaScheduleApiActions.toggleScheduleSuccess({ sessionId, view, attending, places })),
    );
  }

  /** The session's places, if the schedule is as the user wanted it. */
  private findPlaces(sessionId: number, attending: boolean): Observable<SessionPlaces | undefined> {
    return this.peopleApi
      .getAuthenticatedPerson(this.appName())
      .pipe(
        switchMap(({ personal_agenda }) =>
          personal_agenda.includes(sessionId) === attending
            ? this.api.getSession(this.appName(), sessionId)
            : of(undefined),
        ),
      );
  }
}

import { inject, Service } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationApiService } from '@core/authentication/authentication-api.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { WriteQueue } from '@core/data/writing/write-queue';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { Store, type Action } from '@ngrx/store';
import { map, of, switchMap, tap, type Observable } from 'rxjs';
import { AgendaApiService } from './agenda-api.service';
import { AgendaScheduleApiActions } from './agenda.actions';
import type { ScheduleToggleView } from './agenda.model';
import { selectPersonalAgenda } from './agenda.selectors';
import type { SessionPlaces } from './session.model';

export const REMOVE_CONFIRMATION = {
  title: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_HEADER',
  message: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE',
  confirmText: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_BTN',
};

/** Adds sessions to the user's schedule and removes them, for the agenda and the session page. */
@Service()
export class ScheduleService {
  private readonly api = inject(AgendaApiService);
  private readonly appName = injectAppName();
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly authenticationApi = inject(AuthenticationApiService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly personalAgenda = inject(Store).selectSignal(selectPersonalAgenda);
  private readonly toast = inject(ToastService);

  /** The agenda and the session page share this queue, so that they don't change the same session simultaneously. */
  readonly writes = new WriteQueue();

  /**
   * When `confirm` emits, adds the session to the schedule, or removes it if it is already there. If the user isn't
   * logged in, prompts them to log in instead.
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
      // Shows the toast only briefly, so that it doesn't cover the list while the user adds more sessions.
      tap(() => {
        const message = attending ? 'AGENDA_TOAST_ADDED' : 'AGENDA_TOAST_REMOVED';
        this.toast.success(message, { duration: 2000, actionAriaLabel: title });
      }),
      map((places) => AgendaScheduleApiActions.toggleScheduleSuccess({ sessionId, view, attending, places })),
    );
  }

  /**
   * Checks after a lost response whether the server has applied the change. If so, emits the session's places,
   * otherwise `undefined`.
   */
  private findPlaces(sessionId: number, attending: boolean): Observable<SessionPlaces | undefined> {
    return this.authenticationApi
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

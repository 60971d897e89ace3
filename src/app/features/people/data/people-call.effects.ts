import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { ToastService } from '@core/notifications/toast.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { VideoCallApiActions } from '@features/video-calls/data/video-call.actions';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { catchError, EMPTY, map, of, takeUntil, tap } from 'rxjs';
import { PeopleApiService } from './people-api.service';
import { PeopleDetailActions } from './people.actions';
import type { ContactablePerson } from './person.model';

/** Registered at start, since a call can be made from a chat, a contact or a company too. */
@Injectable()
export class PeopleCallEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(PeopleApiService);
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly calls = inject(VideoCallService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly toastService = inject(ToastService);

  readonly videoCall$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PeopleDetailActions.openVideoChat),
      concatLatestFrom(() => this.authentication.getAuthenticatedPerson()),
      exhaustMapBy(
        ([{ person }]) => person.id,
        ([{ person }, me]) => (me && person.accepts_video_calls ? this.invite(person) : this.turnBack(person)),
      ),
    ),
  );

  private invite({ id }: ContactablePerson) {
    return this.api.inviteToCall(this.appName(), id).pipe(
      map((incomingCall) => VideoCallApiActions.inviteToCallSuccess({ incomingCall })),
      catchError((error: unknown) => {
        this.calls.closeWindow();
        this.toastService.errorUnlessAnnounced(error);
        return of(VideoCallApiActions.inviteToCallFailure({ error }));
      }),
      takeUntil(this.authentication.loginEnded$.pipe(tap(() => this.calls.closeWindow()))),
    );
  }

  private turnBack(person: ContactablePerson) {
    this.calls.closeWindow();
    if (person.accepts_video_calls) void this.loginPrompt.showPrompt('PEOPLE_LOGIN_TO_VIDEO_CHAT');
    else this.calls.showCallerUnavailableDialog(person);
    return EMPTY;
  }
}

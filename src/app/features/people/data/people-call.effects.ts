import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { withMinimumDuration } from '@core/data/writing/with-minimum-duration';
import { write } from '@core/data/writing/write';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { VideoCallApiActions } from '@features/video-calls/data/video-call.actions';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, map, tap } from 'rxjs';
import { PeopleApiService } from './people-api.service';
import { PeopleDetailActions } from './people.actions';
import type { ContactablePerson } from './person.model';

/** Starts video calls. Runs on every page, because users can also call from a chat, a contact or a company. */
@Injectable()
export class PeopleCallEffects {
  private readonly api = inject(PeopleApiService);
  private readonly calls = inject(VideoCallService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly me = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  readonly startVideoCall$ = createEffect(() =>
    write({
      on: [PeopleDetailActions.openVideoChat],
      key: ({ person }) => person.id,
      send: ({ person }, appName) =>
        this.me() && person.accepts_video_calls
          ? withMinimumDuration(this.api.inviteToCall(appName, person.id)).pipe(
              tap({ error: () => this.calls.closeWindow() }),
              map((incomingCall) => VideoCallApiActions.inviteToCallSuccess({ incomingCall })),
            )
          : this.explainWhyNot(person),
      failure: VideoCallApiActions.inviteToCallFailure,
    }),
  );

  private explainWhyNot(person: ContactablePerson) {
    this.calls.closeWindow();
    if (person.accepts_video_calls) void this.loginPrompt.showPrompt('PEOPLE_LOGIN_TO_VIDEO_CHAT');
    else this.calls.showCallerUnavailableDialog(person);
    return EMPTY;
  }
}

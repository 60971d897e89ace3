import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { MissedMessagesService } from '@core/realtime/missed-messages.service';
import type { IncomingCall } from '@core/realtime/realtime.model';
import { AnsweredService } from '@core/storage/answered.service';
import { doOn } from '@core/store/do-on';
import { write } from '@core/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { concatLatestFrom } from '@ngrx/operators';
import { filter, ignoreElements, map, merge, mergeMap, takeUntil, tap } from 'rxjs';
import { VideoCallApiService } from './video-call-api.service';
import { VideoCallIncomingModalService } from './video-call-incoming-modal.service';
import { VideoCallActions, VideoCallApiActions } from './video-call.actions';
import { VideoCallEventEnum, type DeclineNotice } from './video-call.model';
import { VideoCallService } from './video-call.service';

const ANSWERS = {
  accept: VideoCallActions.acceptCall,
  decline: VideoCallActions.declineCall,
  block: VideoCallActions.blockCaller,
};

@Injectable()
export class VideoCallEffects {
  private readonly actions$ = inject(Actions);
  private readonly answered = inject(AnsweredService);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(VideoCallApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly calls = inject(VideoCallService);
  private readonly incoming = inject(VideoCallIncomingModalService);
  private readonly toastService = inject(ToastService);
  /** The channel is joined again after so long that the news of a call's end may have been missed. */
  private readonly endMissed$ = inject(MissedMessagesService).noticed.pipe(
    filter(({ isFirstJoin }) => isFirstJoin === false),
  );

  readonly ring$ = createEffect(() =>
    this.ably.getPrivateMessageStream<IncomingCall>(VideoCallEventEnum.InviteToVideoCall).pipe(
      mergeMap(({ id, data: incomingCall }) => {
        // Named by its message: whoever was declined may ring again by the same address.
        const question = `call ${id}`;
        return this.incoming.showIncomingVideoCallDialog(incomingCall).pipe(
          tap(() => this.answered.note(question)),
          map((answer) => ANSWERS[answer]({ incomingCall })),
          takeUntil(merge(this.authentication.loginEnded$, this.answered.whenAnswered(question), this.endMissed$)),
        );
      }),
    ),
  );

  readonly declineNotices$ = createEffect(
    () =>
      this.ably.getPrivateEventStream<DeclineNotice>(VideoCallEventEnum.VideoCallDeclined).pipe(
        concatLatestFrom(() => this.authentication.getAuthenticatedPerson()),
        tap(([notice, person]) => {
          const endedByUser = person?.id === notice.cancelled_by;
          if (person && !endedByUser) this.calls.showCallerUnavailableDialog(notice);
          this.incoming.dismissIncomingVideoCallDialog(endedByUser);
        }),
      ),
    { dispatch: false },
  );

  readonly joinOwnCall$ = doOn([VideoCallApiActions.inviteToCallSuccess], ({ incomingCall }) =>
    this.calls.setUrl(incomingCall.video_call_link),
  );

  readonly accept$ = createEffect(() =>
    write({
      on: [VideoCallActions.acceptCall],
      key: ({ incomingCall }) => incomingCall.accept_call_endpoint,
      send: ({ incomingCall }) =>
        this.api.acceptCall(incomingCall.accept_call_endpoint).pipe(
          tap({
            next: () => this.calls.setUrl(incomingCall.video_call_link),
            error: () => this.calls.closeWindow(),
          }),
          ignoreElements(),
          // There is one call window, so the call accepted last gets it.
          takeUntil(
            this.actions$.pipe(
              ofType(VideoCallActions.acceptCall),
              filter((next) => next.incomingCall.accept_call_endpoint !== incomingCall.accept_call_endpoint),
            ),
          ),
        ),
    }),
  );

  readonly decline$ = createEffect(() =>
    write({
      on: [VideoCallActions.declineCall],
      key: ({ incomingCall }) => incomingCall.decline_call_endpoint,
      send: ({ incomingCall }) =>
        this.api
          .declineCall(incomingCall.decline_call_endpoint)
          .pipe(map(() => VideoCallApiActions.declineCallSuccess())),
      failure: VideoCallApiActions.declineCallFailure,
      quiet: true,
    }),
  );

  readonly confirmBlock$ = createEffect(() =>
    this.actions$.pipe(
      ofType(VideoCallActions.blockCaller),
      mergeMap(({ incomingCall }) =>
        this.calls.showBlockCallerDialog(incomingCall).pipe(
          map(() => VideoCallApiActions.blockCaller({ incomingCall })),
          takeUntil(this.authentication.loginEnded$),
        ),
      ),
    ),
  );

  readonly block$ = createEffect(() =>
    write({
      on: [VideoCallApiActions.blockCaller],
      key: ({ incomingCall }) => incomingCall.decline_call_endpoint,
      send: ({ incomingCall: { decline_call_endpoint, first_name } }) =>
        this.api.blockCaller(decline_call_endpoint).pipe(
          tap(() => this.tellBlocked(first_name)),
          map(() => VideoCallApiActions.blockCallerSuccess()),
        ),
      failure: VideoCallApiActions.blockCallerFailure,
    }),
  );

  private tellBlocked(name: string): void {
    this.toastService.success('VIDEO_CALLER_BLOCKED_TOAST_MESSAGE', { translateParams: { name } });
  }
}

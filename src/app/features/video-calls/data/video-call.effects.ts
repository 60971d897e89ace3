import { inject, Injectable } from '@angular/core';
import type { IncomingCall } from '@core/api/models/realtime.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { write } from '@core/data/writing/write';
import { AnsweredPromptsService } from '@core/overlays/notifications/answered-prompts.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, ignoreElements, map, merge, mergeMap, takeUntil, tap } from 'rxjs';
import { VideoCallApiService } from './video-call-api.service';
import { VideoCallIncomingModalService } from './video-call-incoming-modal.service';
import { VideoCallActions, VideoCallApiActions } from './video-call.actions';
import { VideoCallEventEnum, type DeclineNotice } from './video-call.model';
import { VideoCallService } from './video-call.service';

const RESPONSE_ACTIONS = {
  accept: VideoCallActions.acceptCall,
  decline: VideoCallActions.declineCall,
  block: VideoCallActions.blockCaller,
};

@Injectable()
export class VideoCallEffects {
  private readonly actions$ = inject(Actions);
  private readonly answered = inject(AnsweredPromptsService);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(VideoCallApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly calls = inject(VideoCallService);
  private readonly incomingCallModal = inject(VideoCallIncomingModalService);
  private readonly person = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly toastService = inject(ToastService);
  /** Emits when the channel is rejoined after a message gap, in which the end of a call may have been missed. */
  private readonly endMissed$ = inject(MissedMessagesService).gaps.pipe(
    filter(({ isFirstJoin }) => isFirstJoin === false),
  );

  readonly ring$ = createEffect(() =>
    this.ably.getPrivateMessageStream<IncomingCall>(VideoCallEventEnum.InviteToVideoCall).pipe(
      mergeMap(({ id, data: incomingCall }) => {
        // Identifies the call by its realtime message, not by its URLs, because a declined caller may call again with
        // the same URLs.
        const promptId = `call ${id}`;
        return this.incomingCallModal.showIncomingVideoCallDialog(incomingCall).pipe(
          tap(() => this.answered.markAnswered(promptId)),
          map((response) => RESPONSE_ACTIONS[response]({ incomingCall })),
          takeUntil(merge(this.authentication.loginEnded$, this.answered.whenAnswered(promptId), this.endMissed$)),
        );
      }),
    ),
  );

  readonly handleDeclineNotices$ = createEffect(
    () =>
      this.ably.getPrivateEventStream<DeclineNotice>(VideoCallEventEnum.VideoCallDeclined).pipe(
        tap((notice) => {
          const person = this.person();
          const endedByUser = person?.id === notice.cancelled_by;
          if (person && !endedByUser) this.calls.showCallerUnavailableDialog(notice);
          this.incomingCallModal.dismissIncomingVideoCallDialog(endedByUser);
        }),
      ),
    { dispatch: false },
  );

  readonly joinOwnCall$ = createSideEffect([VideoCallApiActions.inviteToCallSuccess], ({ incomingCall }) =>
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
          // All video calls share one window, so accepting another call cancels this request.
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
      suppressErrorToast: true,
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
          tap(() => this.showBlockedToast(first_name)),
          map(() => VideoCallApiActions.blockCallerSuccess()),
        ),
      failure: VideoCallApiActions.blockCallerFailure,
    }),
  );

  private showBlockedToast(name: string): void {
    this.toastService.success('VIDEO_CALLER_BLOCKED_TOAST_MESSAGE', { translateParams: { name } });
  }
}

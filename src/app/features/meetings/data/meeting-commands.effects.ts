import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readEach } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { FilesService } from '@core/device/native/files.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  concatMap,
  exhaustMap,
  filter,
  map,
  merge,
  of,
  takeUntil,
  tap,
  type Observable,
  type OperatorFunction,
} from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import {
  MeetingBookingActions as MeetingActions,
  MeetingBookingPageActions as PageActions,
} from './meeting-booking.actions';
import { MeetingCreationService } from './meeting-creation.service';
import { MeetingNotesService } from './meeting-notes.service';
import { MeetingOutcomeService } from './meeting-outcome.service';
import { MeetingWriteQueue } from './meeting-write-queue.service';
import type { MeetingCategory } from './meeting.model';
import { MeetingService } from './meeting.service';
import { MeetingCategoryEnum } from './meeting.wire';
import { meetingKey } from './recurrence';

const { Upcoming, Sent, Received } = MeetingCategoryEnum;
const refetchAction = (status: MeetingCategory) => MeetingActions.fetchMeetingList({ status });

/** Sends the user's changes to meetings. `MeetingBookingEffects` reports failures. */
@Injectable()
export class MeetingCommandsEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly api = inject(MeetingBookingApiService);
  private readonly creationService = inject(MeetingCreationService);
  private readonly files = inject(FilesService);
  private readonly meetingService = inject(MeetingService);
  private readonly notes = inject(MeetingNotesService);
  private readonly outcomeService = inject(MeetingOutcomeService);
  private readonly toastService = inject(ToastService);
  private readonly videoCalls = inject(VideoCallService);
  private readonly writes = inject(MeetingWriteQueue);
  /** Emits when the user leaves the page or the login session ends. An open confirmation dialog then closes. */
  private readonly pageLeft$ = merge(
    this.actions$.pipe(ofType(PageActions.leavePage)),
    inject(AuthenticationFacadeService).loginEnded$,
  );

  readonly sendMeeting$ = createEffect(() =>
    write({
      on: [PageActions.createMeeting, PageActions.updateMeeting, PageActions.updateRecurringMeeting],
      send: (action, app) => {
        const { meeting, invitees } = action;
        const updated = this.reportSuccess(
          'MEETINGS_UPDATE_SUCCESS',
          PageActions.updateMeetingSuccess(),
          refetchAction(Sent),
          refetchAction(Upcoming),
        );
        switch (action.type) {
          case PageActions.createMeeting.type:
            return this.creationService
              .create(app, meeting, action.invitees)
              .pipe(
                this.reportSuccess('MEETINGS_CREATE_SUCCESS', PageActions.createMeetingSuccess(), refetchAction(Sent)),
              );
          case PageActions.updateMeeting.type:
            return this.api.updateMeeting(app, action.meetingId, meeting).pipe(
              concatMap(({ id }) => (invitees ? this.api.addMeetingInvitees(app, id, invitees) : of(null))),
              updated,
            );
          case PageActions.updateRecurringMeeting.type: {
            const { recurringParentId: id, originalStart } = action;
            return this.api.updateRecurringMeeting(app, id, originalStart, meeting).pipe(
              concatMap(() =>
                invitees ? this.api.addRecurringMeetingInvitees(app, id, invitees, originalStart) : of(null),
              ),
              updated,
            );
          }
        }
      },
      failure: PageActions.sendMeetingFailure,
      suppressErrorToast: true,
    }),
  );

  readonly updateMeetingSeries$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.updateMeetingSeries),
      exhaustMap(({ type, ...update }) =>
        this.meetingService.confirmUpdateSeriesDialog().pipe(
          map(() => PageActions.updateMeeting(update)),
          takeUntil(this.pageLeft$),
        ),
      ),
    ),
  );

  readonly answerMeeting$ = createEffect(() =>
    write({
      on: [
        MeetingActions.acceptMeeting,
        MeetingActions.acceptRecurringMeeting,
        MeetingActions.declineMeeting,
        MeetingActions.declineMeetingSeries,
        MeetingActions.declineRecurringMeeting,
      ],
      key: ({ meetingId }) => `answer ${meetingId}`,
      queue: this.writes,
      send: (action, app) => {
        const { meetingId } = action;
        const meetingRef = 'originalStart' in action ? action : { meetingId };
        const accept = (send$: Observable<unknown>) => this.outcomeService.answer(app, meetingRef, 'ACCEPTED', send$);
        const decline = (send$: Observable<unknown>) => this.outcomeService.answer(app, meetingRef, 'REJECTED', send$);
        const accepted = (success: Action) =>
          this.reportSuccess('MEETING_TOAST_APPROVED', success, refetchAction(Upcoming));
        const declined = (...actions: Action[]) => this.reportSuccess('MEETING_TOAST_DECLINED', ...actions);
        switch (action.type) {
          case MeetingActions.acceptMeeting.type:
            return accept(this.api.acceptMeeting(app, meetingId)).pipe(
              accepted(MeetingActions.acceptMeetingSuccess({ meetingId })),
            );
          case MeetingActions.acceptRecurringMeeting.type:
            return accept(this.api.acceptRecurringMeeting(app, action.recurrenceParentId, action.originalStart)).pipe(
              accepted(MeetingActions.acceptRecurringtMeetingSuccess({ meetingId })),
            );
          case MeetingActions.declineMeeting.type:
            return decline(this.api.declineMeeting(app, meetingId)).pipe(
              declined(MeetingActions.declineMeetingSuccess({ meetingId })),
            );
          case MeetingActions.declineMeetingSeries.type:
            return decline(this.api.declineMeeting(app, meetingId)).pipe(
              declined(MeetingActions.declineMeetingSuccess({ meetingId }), refetchAction(Upcoming)),
            );
          case MeetingActions.declineRecurringMeeting.type:
            return decline(this.api.declineRecurringMeeting(app, action.recurrenceParentId, action.originalStart)).pipe(
              declined(MeetingActions.declineRecurringMeetingSuccess({ meetingId })),
            );
        }
      },
      failure: ({ error }) => MeetingActions.answerOrCancelFailure({ error, lists: [Received, Upcoming] }),
      suppressErrorToast: true,
    }),
  );

  readonly cancelMeeting$ = createEffect(() =>
    write({
      on: [MeetingActions.cancelMeeting, MeetingActions.cancelRecurringSeries, MeetingActions.cancelRecurringMeeting],
      key: ({ meetingId }) => `cancel ${meetingId}`,
      queue: this.writes,
      send: (action, app) => {
        const { meetingId, status } = action;
        const cancel = () =>
          action.type === MeetingActions.cancelRecurringMeeting.type
            ? this.outcomeService.cancel(
                app,
                action,
                this.api.cancelRecurringMeeting(app, action.recurrenceParentId, action.originalStart),
              )
            : this.outcomeService.cancel(app, { meetingId }, this.api.cancelMeeting(app, meetingId));
        const success =
          action.type === MeetingActions.cancelRecurringMeeting.type
            ? MeetingActions.cancelRecurringMeetingSuccess
            : MeetingActions.cancelMeetingSuccess;
        const refetches = action.type === MeetingActions.cancelRecurringSeries.type ? [refetchAction(status)] : [];
        return this.meetingService
          .confirmCancellationDialog()
          .pipe(
            takeUntil(this.pageLeft$),
            concatMap(cancel),
            this.reportSuccess('MEETING_TOAST_CANCELLED', success({ meetingId, status }), ...refetches),
          );
      },
      failure: ({ error }, { status }) => MeetingActions.answerOrCancelFailure({ error, lists: [status] }),
      suppressErrorToast: true,
    }),
  );

  readonly updateUserMeeting$ = createEffect(() =>
    write({
      on: [PageActions.updateUserMeeting, PageActions.updateRecurringUserMeeting],
      key: meetingKey,
      enqueue: 'if changed',
      queue: this.writes,
      send: (action, app) =>
        this.notes
          .save(app, action)
          .pipe(
            concatMap((meeting) => [
              PageActions.updateUserMeetingSuccess({ meetingKey: meetingKey(action), meeting }),
              refetchAction(action.status),
            ]),
          ),
      failure: PageActions.httpError,
      suppressErrorToast: true,
    }),
  );

  readonly joinMeeting$ = createSideEffect([PageActions.joinMeeting], ({ meeting }) =>
    this.meetingService.joinMeeting(meeting),
  );

  readonly startVideoCall$ = createEffect(() =>
    write({
      on: [PageActions.startVideoCall],
      key: ({ meetingId }) => meetingId,
      send: ({ meetingId }, app) => {
        this.videoCalls.openNewWindow();
        return this.api.joinVideoCall(app, meetingId).pipe(
          tap({
            error: (error: unknown) => {
              if (this.videoCalls.closeWindow()) this.toastService.errorUnlessShown(error);
            },
          }),
          map((incomingCall) => PageActions.startVideoCallSuccess({ incomingCall })),
          // All video calls share one window, so joining another meeting cancels this request.
          takeUntil(
            this.actions$.pipe(
              ofType(PageActions.startVideoCall),
              filter((next) => next.meetingId !== meetingId),
            ),
          ),
        );
      },
      failure: () => PageActions.nullifyError(),
      suppressErrorToast: true,
    }),
  );

  readonly joinCall$ = createSideEffect([PageActions.startVideoCallSuccess], ({ incomingCall }) =>
    this.videoCalls.setUrl(incomingCall.video_call_link),
  );

  readonly downloadMeetings$ = createEffect(() =>
    readEach({
      on: [MeetingActions.downloadMeetings],
      key: ({ status }) => status,
      read: ({ status }, appName) =>
        this.writes.afterPendingWrites(this.api.downloadMeetings(appName, status)).pipe(
          concatMap((file) => this.files.downloadFile({ file, fileName: 'meetings', appName })),
          map(() => MeetingActions.downloadMeetingsSuccess()),
        ),
      failure: (failure) => PageActions.httpError(failure),
      suppressErrorToast: true,
      // An automatic retry might download the file long after the tap.
      canTryAgain: false,
    }),
  );

  /** Returns an operator that shows a toast when the request has succeeded, and then emits the actions. */
  private reportSuccess(toast: string, ...actions: Action[]): OperatorFunction<unknown, Action> {
    return concatMap(() => {
      this.toastService.success(toast);
      return actions;
    });
  }
}

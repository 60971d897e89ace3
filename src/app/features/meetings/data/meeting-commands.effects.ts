import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app-core/current-app-name';
import { FilesService } from '@core/native/files.service';
import { ToastService } from '@core/notifications/toast.service';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { catchError, concatAll, concatMap, exhaustMap, map, mergeMap, of, takeUntil, tap, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import {
  MeetingBookingActions as MeetingActions,
  MeetingBookingPageActions as PageActions,
  VISIT_ENDED,
} from './meeting-booking.actions';
import { MeetingCreationService } from './meeting-creation.service';
import type { MeetingCategory, MeetingRecord } from './meeting.model';
import { MeetingService } from './meeting.service';
import { MeetingCategoryEnum } from './meeting.wire';
import { UnsavedNotesService } from './unsaved-notes.service';

const { Upcoming, Sent } = MeetingCategoryEnum;
const refetch = (status: MeetingCategory) => MeetingActions.fetchMeetingList({ status });

interface Outcome {
  toast?: string;
  actions: Action[];
  failure?: (failure: { error: unknown }) => Action;
}

/** What the user does to meetings. No write is abandoned, and a double tap sends once. */
@Injectable()
export class MeetingCommandsEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly api = inject(MeetingBookingApiService);
  private readonly creation = inject(MeetingCreationService);
  private readonly files = inject(FilesService);
  private readonly meetingService = inject(MeetingService);
  private readonly toastService = inject(ToastService);
  private readonly unsavedNotes = inject(UnsavedNotesService);
  private readonly videoCalls = inject(VideoCallService);
  private readonly appName = injectAppName();
  private readonly left$ = this.actions$.pipe(ofType(...VISIT_ENDED));

  readonly sendMeeting$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.createMeeting, PageActions.updateMeeting, PageActions.updateRecurringMeeting),
      exhaustMap((action) => {
        const app = this.appName();
        const { meeting, invitees } = action;
        const failure = PageActions.sendMeetingFailure;
        const updated = {
          toast: 'MEETINGS_UPDATE_SUCCESS',
          actions: [PageActions.updateMeetingSuccess(), refetch(Sent), refetch(Upcoming)],
          failure,
        };

        if (action.type === PageActions.updateRecurringMeeting.type) {
          const { recurringParentId: id, originalStart } = action;
          const invite = () =>
            invitees ? this.api.addRecurringMeetingInvitees(app, id, invitees, originalStart) : of(null);
          return this.write(
            this.api.updateRecurringMeeting(app, id, originalStart, meeting).pipe(concatMap(invite)),
            updated,
          );
        }

        if (action.type === PageActions.updateMeeting.type) {
          const invite = ({ id }: MeetingRecord) =>
            invitees ? this.api.addMeetingInvitees(app, id, invitees) : of(null);
          return this.write(this.api.updateMeeting(app, action.meetingId, meeting).pipe(concatMap(invite)), updated);
        }
        const created = {
          toast: 'MEETINGS_CREATE_SUCCESS',
          actions: [PageActions.createMeetingSuccess(), refetch(Sent)],
          failure,
        };
        return this.write(this.creation.create(app, meeting, action.invitees), created);
      }),
    ),
  );

  readonly updateMeetingSeries$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.updateMeetingSeries),
      exhaustMap(({ type, ...update }) =>
        this.meetingService.confirmUpdateSeriesDialog().pipe(
          map(() => PageActions.updateMeeting(update)),
          takeUntil(this.left$),
        ),
      ),
    ),
  );

  readonly answerMeeting$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        MeetingActions.acceptMeeting,
        MeetingActions.acceptRecurringMeeting,
        MeetingActions.declineMeeting,
        MeetingActions.declineMeetingSeries,
        MeetingActions.declineRecurringMeeting,
      ),
      exhaustMapBy(
        ({ meetingId }) => meetingId,
        (action) => {
          const app = this.appName();
          const { meetingId } = action;
          const accepted = (success: Action) => ({
            toast: 'MEETING_TOAST_APPROVED',
            actions: [success, refetch(Upcoming)],
          });
          const declined = (...actions: Action[]) => ({ toast: 'MEETING_TOAST_DECLINED', actions });
          switch (action.type) {
            case MeetingActions.acceptMeeting.type:
              return this.write(
                this.api.acceptMeeting(app, meetingId),
                accepted(MeetingActions.acceptMeetingSuccess({ meetingId })),
              );
            case MeetingActions.acceptRecurringMeeting.type:
              return this.write(
                this.api.acceptRecurringMeeting(app, action.recurrenceParentId, action.originalStart),
                accepted(MeetingActions.acceptRecurringtMeetingSuccess({ meetingId })),
              );
            case MeetingActions.declineMeeting.type:
              return this.write(
                this.api.declineMeeting(app, meetingId),
                declined(MeetingActions.declineMeetingSuccess({ meetingId })),
              );
            case MeetingActions.declineMeetingSeries.type:
              return this.write(
                this.api.declineMeeting(app, meetingId),
                declined(MeetingActions.declineMeetingSuccess({ meetingId }), refetch(Upcoming)),
              );
            case MeetingActions.declineRecurringMeeting.type:
              return this.write(
                this.api.declineRecurringMeeting(app, action.recurrenceParentId, action.originalStart),
                declined(MeetingActions.declineRecurringMeetingSuccess({ meetingId })),
              );
          }
        },
      ),
    ),
  );

  readonly cancelMeeting$ = createEffect(() =>
    this.actions$.pipe(
      ofType(MeetingActions.cancelMeeting, MeetingActions.cancelRecurringSeries, MeetingActions.cancelRecurringMeeting),
      exhaustMapBy(
        ({ meetingId }) => meetingId,
        (action) => {
          const app = this.appName();
          const { meetingId, status } = action;
          const toast = 'MEETING_TOAST_CANCELLED';
          const refetches = action.type === MeetingActions.cancelRecurringSeries.type ? [refetch(status)] : [];
          const cancel$ =
            action.type === MeetingActions.cancelRecurringMeeting.type
              ? this.write(this.api.cancelRecurringMeeting(app, action.recurrenceParentId, action.originalStart), {
                  toast,
                  actions: [MeetingActions.cancelRecurringMeetingSuccess({ meetingId, status })],
                })
              : this.write(this.api.cancelMeeting(app, meetingId), {
                  toast,
                  actions: [MeetingActions.cancelMeetingSuccess({ meetingId, status }), ...refetches],
                });
          return this.meetingService.confirmCancellationDialog().pipe(
            takeUntil(this.left$),
            concatMap(() => cancel$),
          );
        },
      ),
    ),
  );

  readonly updateUserMeeting$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.updateUserMeeting, PageActions.updateRecurringUserMeeting),
      // Addressed before it queues, while its own event is still the open one.
      map((action) =>
        this.write(
          'meetingId' in action
            ? this.api.updateUserMeeting(this.appName(), action.meetingId, action.meeting)
            : this.api.updateRecurringUserMeeting(
                this.appName(),
                action.recurrenceParentId,
                action.originalStart,
                action.meeting,
              ),
          {
            actions: [refetch(action.status)],
            failure: (failure) => {
              this.unsavedNotes.failed(action.meeting);
              return PageActions.httpError(failure);
            },
          },
        ),
      ),
      concatAll(),
    ),
  );

  readonly joinMeeting$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(PageActions.joinMeeting),
        tap(({ meeting }) => this.meetingService.joinMeeting(meeting)),
      ),
    { dispatch: false },
  );

  readonly startVideoCall$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.startVideoCall),
      exhaustMap(({ meetingId }) => {
        this.videoCalls.openNewWindow();
        return this.api.joinVideoCall(this.appName(), meetingId).pipe(
          map((incomingCall) => PageActions.startVideoCallSuccess({ incomingCall })),
          catchError(() => {
            this.videoCalls.closeWindow();
            return of(PageActions.nullifyError());
          }),
        );
      }),
    ),
  );

  readonly joinCall$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(PageActions.startVideoCallSuccess),
        tap(({ incomingCall }) => this.videoCalls.setUrl(incomingCall.video_call_link)),
      ),
    { dispatch: false },
  );

  readonly downloadMeetings$ = createEffect(() =>
    this.actions$.pipe(
      ofType(MeetingActions.downloadMeetings),
      exhaustMap(({ status }) => {
        const appName = this.appName();
        const save = (file: Blob) => this.files.downloadFile({ file, fileName: 'meetings', appName });
        return this.write(this.api.downloadMeetings(appName, status).pipe(concatMap(save)), {
          actions: [MeetingActions.downloadMeetingsSuccess()],
        });
      }),
    ),
  );

  private write(
    request$: Observable<unknown>,
    { toast, actions, failure = PageActions.httpError }: Outcome,
  ): Observable<Action> {
    return request$.pipe(
      mergeMap(() => {
        if (toast) this.toastService.success(toast);
        return actions;
      }),
      catchError((error: unknown) => of(failure({ error }))),
    );
  }
}

import { inject, Service } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { RondeloService } from '@features/video-calls/rooms/data/rondelo.service';
import type { ActionCreator } from '@ngrx/store';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import { MeetingBookingFacadeService } from './meeting-booking-facade.service';
import { MeetingBookingActions as Actions, MeetingBookingPageActions as PageActions } from './meeting-booking.actions';
import type { MeetingBody, MeetingCategory, MeetingRecord, UserMeetingBody } from './meeting.model';
import { VirtualPlatformEnum } from './meeting.wire';
import { occurrenceOf, seriesIdOf } from './recurrence';

/** Dispatches the user's changes to a meeting. Single meetings, series and occurrences have different actions. */
@Service()
export class MeetingService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly dialogs = inject(DialogService);
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly rooms = inject(RondeloService);
  private readonly toastService = inject(ToastService);
  private readonly pendingActions = inject(PendingActions);
  private readonly appName = injectAppName();

  joinMeeting({ id, virtual_platform, rondelo_room }: MeetingRecord): void {
    if (virtual_platform === VirtualPlatformEnum.VideoBreakOut)
      this.facade.dispatch(PageActions.startVideoCall({ meetingId: id }));
    else if (virtual_platform !== VirtualPlatformEnum.VavurIdizovis)
      this.toastService.error('MEETING_ERROR_CANNOT_JOIN');
    else if (rondelo_room) this.rooms.generateLinkAndOpenRoom(rondelo_room.id);
    else this.toastService.error('MEETING_ERROR_NO_SS_ID');
  }

  isJoining({ id, rondelo_room }: MeetingRecord): boolean {
    return (
      this.pendingActions.has(PageActions.startVideoCall, { meetingId: id }) ||
      (!!rondelo_room && this.rooms.isOpening(rondelo_room.id))
    );
  }

  /** Whether a meeting is being created or updated. */
  isSending(): boolean {
    const { createMeeting, updateMeeting, updateRecurringMeeting } = PageActions;
    return [createMeeting, updateMeeting, updateRecurringMeeting].some((action) => this.pendingActions.has(action));
  }

  getPendingAnswer({ id: meetingId }: MeetingRecord): 'yes' | 'no' | undefined {
    const isSending = (...answers: ActionCreator[]) =>
      answers.some((answer) => this.pendingActions.has(answer, { meetingId }));
    if (isSending(Actions.acceptMeeting, Actions.acceptRecurringMeeting)) return 'yes';
    return isSending(Actions.declineMeeting, Actions.declineRecurringMeeting) ? 'no' : undefined;
  }

  acceptMeeting(meeting: MeetingRecord): void {
    const meetingId = meeting.id;
    const occurrence = occurrenceOf(meeting);
    this.facade.dispatch(
      occurrence ? Actions.acceptRecurringMeeting({ meetingId, ...occurrence }) : Actions.acceptMeeting({ meetingId }),
    );
  }

  declineMeeting(meeting: MeetingRecord): void {
    const meetingId = meeting.id;
    const occurrence = occurrenceOf(meeting);
    this.facade.dispatch(
      occurrence
        ? Actions.declineRecurringMeeting({ meetingId, ...occurrence })
        : Actions.declineMeeting({ meetingId }),
    );
  }

  declineSeries(meeting: MeetingRecord): void {
    this.facade.dispatch(Actions.declineMeetingSeries({ meetingId: seriesIdOf(meeting) }));
  }

  /** `status` is the list that shows the meeting. */
  cancelMeeting(meeting: MeetingRecord, status: MeetingCategory): void {
    const meetingId = meeting.id;
    const occurrence = occurrenceOf(meeting);
    this.facade.dispatch(
      occurrence
        ? Actions.cancelRecurringMeeting({ meetingId, status, ...occurrence })
        : Actions.cancelMeeting({ meetingId, status }),
    );
  }

  cancelSeries(meeting: MeetingRecord, status: MeetingCategory): void {
    this.facade.dispatch(Actions.cancelRecurringSeries({ meetingId: seriesIdOf(meeting), status }));
  }

  updateUserMeeting({
    meeting,
    payload,
    status,
  }: {
    meeting: MeetingRecord;
    payload: UserMeetingBody;
    status: MeetingCategory;
  }): void {
    const occurrence = occurrenceOf(meeting);
    this.facade.dispatch(
      occurrence
        ? PageActions.updateRecurringUserMeeting({ ...occurrence, meeting: payload, status })
        : PageActions.updateUserMeeting({ meetingId: meeting.id, meeting: payload, status }),
    );
  }

  /** Set `invitees` only if they have changed. */
  updateMeeting({
    meeting,
    payload,
    invitees,
  }: {
    meeting: MeetingRecord;
    payload: MeetingBody;
    invitees?: number[];
  }): void {
    const occurrence = occurrenceOf(meeting);
    if (occurrence) {
      const { recurrenceParentId: recurringParentId, originalStart } = occurrence;
      const { is_recurring, ...fields } = payload;
      this.facade.dispatch(
        PageActions.updateRecurringMeeting({ recurringParentId, originalStart, meeting: fields, invitees }),
      );
    } else {
      const update = meeting.is_recurring ? PageActions.updateMeetingSeries : PageActions.updateMeeting;
      this.facade.dispatch(update({ meetingId: meeting.id, meeting: payload, invitees }));
    }
  }

  getMeetingSeriesFromInstance(meeting: MeetingRecord) {
    return this.api.getMeeting(this.appName(), seriesIdOf(meeting));
  }

  confirmCancellationDialog() {
    return this.dialogs.showConfirm({
      title: 'MEETINGS_CANCEL_CONFIRM_HEADER',
      cancelText: 'MEETINGS_CANCEL_CONFIRM_CANCEL',
      confirmText: 'MEETINGS_CANCEL_CONFIRM_CONFIRM',
    });
  }

  confirmUpdateSeriesDialog() {
    return this.dialogs.showConfirm({
      title: 'MEETINGS_UPDATE_SERIES_HEADER',
      message: 'MEETINGS_UPDATE_SERIES_MESSAGE',
      cancelText: 'MEETINGS_UPDATE_SERIES_CANCEL',
      confirmText: 'MEETINGS_UPDATE_SERIES_CONFIRM',
    });
  }
}

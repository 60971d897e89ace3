import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { IncomingCall } from '@core/api/models/realtime.model';
import { map, of, switchMap, type Observable } from 'rxjs';
import type {
  AvailabilityRange,
  AvailabilitySlot,
  DayWindow,
  MeetingBody,
  MeetingCategory,
  MeetingId,
  MeetingListPage,
  MeetingLocation,
  MeetingRecord,
  MeetingTag,
  UserMeetingBody,
} from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import { meetingRefOf, meetingKey, type MeetingRef } from './recurrence';

type ListedMeeting = Omit<MeetingRecord, 'id'> & { id?: number | null };

@Service()
export class MeetingBookingApiService {
  private readonly api = inject(ApiClient);

  getPaginatedMeetings(
    app: string,
    status: MeetingCategory,
    paging: { limit: number; offset: number },
  ): Observable<MeetingListPage> {
    // A request for a recurring meeting is for the whole series, so the lists of sent and received requests show each
    // series once. The other lists show each occurrence.
    const isRequest = status === MeetingCategoryEnum.Sent || status === MeetingCategoryEnum.Received;
    const query = { status, ...paging, recurring: isRequest ? undefined : true };
    return this.api.getResponse<ListedMeeting[]>(app, apiPath`/mbookings/meetings/`, query).pipe(
      map(({ headers, body }) => ({
        count: Number.parseInt(headers.get('page-total') ?? '', 10) || 0,
        results: (body ?? []).map((meeting) => ({
          ...meeting,
          id: meeting.id ?? [meeting.recurrence_parent_id, meeting.orig_start].join('~'),
        })),
      })),
    );
  }

  getMeeting(app: string, id: MeetingId) {
    return this.api.get<MeetingRecord>(app, apiPath`/mbookings/meeting/${id}/`);
  }

  /**
   * Reloads a meeting. If it is an occurrence of a series, searches the list with this `status`, and emits `undefined`
   * if the list doesn't contain the occurrence.
   */
  reloadMeeting(app: string, meetingRef: MeetingRef, status: MeetingCategory): Observable<MeetingRecord | undefined> {
    return 'meetingId' in meetingRef
      ? this.getMeeting(app, meetingRef.meetingId)
      : this.findInList(app, status, (meeting) => meetingKey(meetingRefOf(meeting)) === meetingKey(meetingRef));
  }

  /** Searches a whole list, page by page. Emits the first match, or `undefined` if there is none. */
  findInList(
    app: string,
    status: MeetingCategory,
    isMatch: (meeting: MeetingRecord) => boolean,
    offset = 0,
  ): Observable<MeetingRecord | undefined> {
    return this.getPaginatedMeetings(app, status, { limit: 50, offset }).pipe(
      switchMap(({ results, count }) => {
        const match = results.find(isMatch);
        const next = offset + results.length;
        return match || results.length === 0 || next >= count ? of(match) : this.findInList(app, status, isMatch, next);
      }),
    );
  }

  createMeeting(app: string, body: MeetingBody) {
    return this.api.post<MeetingRecord>(app, apiPath`/mbookings/meetings/`, body);
  }

  updateMeeting(app: string, id: MeetingId, body: MeetingBody) {
    return this.api.patch<MeetingRecord>(app, apiPath`/mbookings/meeting/${id}/`, body);
  }

  updateRecurringMeeting(app: string, seriesId: number, orig_start: string, body: MeetingBody) {
    return this.api.patch(app, apiPath`/mbookings/recurring/meeting/${seriesId}/`, { ...body, orig_start });
  }

  updateUserMeeting(app: string, id: MeetingId, body: UserMeetingBody) {
    return this.api.patch(app, apiPath`/mbookings/user_meetings/${id}/`, body);
  }

  updateRecurringUserMeeting(app: string, seriesId: number, orig_start: string, body: UserMeetingBody) {
    return this.api.patch(app, apiPath`/mbookings/recurring/user_meetings/${seriesId}/`, { ...body, orig_start });
  }

  /** Despite its name, this replaces all invitees. */
  addMeetingInvitees(app: string, id: MeetingId, personIds: readonly number[]) {
    return this.api.post(app, apiPath`/mbookings/meeting_invitees/${id}/`, personIds.map(String));
  }

  addRecurringMeetingInvitees(app: string, seriesId: number, personIds: readonly number[], orig_start: string) {
    const body = { invited_users: personIds.map(String), orig_start };
    return this.api.post(app, apiPath`/mbookings/recurring/meeting_invitees/${seriesId}/`, body);
  }

  acceptMeeting(app: string, id: MeetingId) {
    return this.api.post(app, apiPath`/mbookings/user_meetings/${id}/accept/`);
  }

  acceptRecurringMeeting(app: string, seriesId: number, orig_start: string) {
    return this.api.post(app, apiPath`/mbookings/recurring/user_meetings/${seriesId}/accept/`, { orig_start });
  }

  declineMeeting(app: string, id: MeetingId) {
    return this.api.post(app, apiPath`/mbookings/user_meetings/${id}/reject/`);
  }

  declineRecurringMeeting(app: string, seriesId: number, orig_start: string) {
    return this.api.post(app, apiPath`/mbookings/recurring/user_meetings/${seriesId}/reject/`, { orig_start });
  }

  cancelMeeting(app: string, id: MeetingId) {
    return this.api.delete(app, apiPath`/mbookings/meeting/${id}/`);
  }

  cancelRecurringMeeting(app: string, seriesId: number, orig_start: string) {
    return this.api.delete(app, apiPath`/mbookings/recurring/meeting/${seriesId}/`, { orig_start });
  }

  getMyAvailability(app: string, { from, to }: DayWindow) {
    return this.api.get<AvailabilitySlot[]>(app, apiPath`/mbookings/slots/`, { from, to });
  }

  getUserAvailability(app: string, personId: number, { from, to }: DayWindow) {
    return this.api.get<AvailabilitySlot[]>(app, apiPath`/mbookings/slots/`, { person_id: personId, from, to });
  }

  getGroupAvailability(app: string, personIds: readonly number[], { from, to }: DayWindow) {
    return this.api.postQuery<AvailabilitySlot[]>(app, apiPath`/mbookings/group-slots/`, personIds, { from, to });
  }

  /** Replaces all the user's unavailable times within the window. */
  updateMyAvailability(app: string, ranges: readonly AvailabilityRange[], { from, to }: DayWindow) {
    return this.api.put(app, apiPath`/mbookings/slots/`, ranges, { from, to });
  }

  getAvailableTags(app: string) {
    return this.api.get<MeetingTag[]>(app, apiPath`/mbookings/tags/`);
  }

  getAvailableLocations(app: string) {
    return this.api.get<MeetingLocation[]>(app, apiPath`/mbookings/locations/`);
  }

  joinVideoCall(app: string, id: MeetingId) {
    return this.api.post<Pick<IncomingCall, 'video_call_link'>>(app, apiPath`/mbookings/meeting/${id}/join/`);
  }

  downloadMeetings(app: string, status: MeetingCategory) {
    return this.api.getFile(app, apiPath`/mbookings/user_meeting_report_dl/`, { status });
  }
}

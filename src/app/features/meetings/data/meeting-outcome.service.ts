import { inject, Service } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { Store } from '@ngrx/store';
import { catchError, map, of, throwError, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import type { MeetingRecord, MeetingResponse } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import type { MeetingRef } from './recurrence';

/**
 * Responds to invitations, and cancels meetings. If the HTTP response is lost, checks the meeting to see whether the
 * request has succeeded.
 */
@Service()
export class MeetingOutcomeService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly me = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  answer(app: string, meetingRef: MeetingRef, response: MeetingResponse, send$: Observable<unknown>) {
    return this.sendOrCheck(app, meetingRef, send$, (meeting) =>
      // A missing meeting counts as declined, because the server may hide it from people who have declined.
      meeting ? this.responseIn(meeting) === response : response === 'REJECTED',
    );
  }

  cancel(app: string, meetingRef: MeetingRef, send$: Observable<unknown>) {
    return this.sendOrCheck(app, meetingRef, send$, (meeting) => !meeting);
  }

  private sendOrCheck(
    app: string,
    meetingRef: MeetingRef,
    send$: Observable<unknown>,
    isDone: (meeting: MeetingRecord | undefined) => boolean,
  ): Observable<unknown> {
    const current$ = this.api
      .reloadMeeting(app, meetingRef, MeetingCategoryEnum.Upcoming)
      .pipe(catchError((error: unknown) => (hasStatus(error, 404) ? of(undefined) : throwError(() => error))));
    return sendOrFind(send$, current$.pipe(map((meeting) => isDone(meeting) || undefined)));
  }

  private responseIn({ invited_users }: MeetingRecord) {
    return invited_users.find(({ id }) => id === this.me()?.id)?.response;
  }
}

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

/** Answers to meetings, and cancellations. If only the server's word is lost, this looks at the meeting itself. */
@Service()
export class MeetingOutcomeService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly me = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);

  answer(app: string, meetingRef: MeetingRef, response: MeetingResponse, send$: Observable<unknown>) {
    return this.unless(app, meetingRef, send$, (meeting) =>
      // Whoever has declined need not see the meeting any more.
      meeting ? this.responseIn(meeting) === response : response === 'REJECTED',
    );
  }

  cancel(app: string, meetingRef: MeetingRef, send$: Observable<unknown>) {
    return this.unless(app, meetingRef, send$, (meeting) => !meeting);
  }

  private unless(
    app: string,
    meetingRef: MeetingRef,
    send$: Observable<unknown>,
    isDone: (meeting: MeetingRecord | undefined) => boolean,
  ): Observable<unknown> {
    const current$ = this.api
      .getCurrent(app, meetingRef, MeetingCategoryEnum.Upcoming)
      .pipe(catchError((error: unknown) => (hasStatus(error, 404) ? of(undefined) : throwError(() => error))));
    return sendOrFind(send$, current$.pipe(map((meeting) => isDone(meeting) || undefined)));
  }

  private responseIn({ invited_users }: MeetingRecord) {
    return invited_users.find(({ id }) => id === this.me()?.id)?.response;
  }
}

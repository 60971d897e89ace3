import { inject, Service } from '@angular/core';
import { injectDrafts } from '@core/drafts/drafts';
import { hasStatus } from '@core/http/http-status';
import { catchError, concat, concatMap, EMPTY, ignoreElements, map, of, tap, throwError, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import type { MeetingBody, MeetingId } from './meeting.model';

/**
 * Booking takes two calls: the meeting, then its invitations. When only the first goes through, a meeting without
 * guests stays behind, which no list shows and which keeps its organiser's time.
 */
@Service()
export class MeetingCreationService {
  private readonly api = inject(MeetingBookingApiService);
  /** The ids of meetings whose invitations may not have gone out, each under the request that made it. */
  private readonly unfinished = injectDrafts<MeetingId, string>('unfinished meetings');

  /** Sending the same meeting again after a failure only repeats the invitations. */
  create(app: string, meeting: MeetingBody, invitees: readonly number[]): Observable<unknown> {
    const request = JSON.stringify(meeting);
    const unfinished = this.unfinished.get(request);
    const id$ = unfinished ? of(unfinished) : this.api.createMeeting(app, meeting).pipe(map(({ id }) => id));

    return id$.pipe(
      concatMap((id) => {
        this.unfinished.set(request, id);
        return this.api.addMeetingInvitees(app, id, invitees).pipe(
          tap(() => this.unfinished.delete(request)),
          // Only a refusal proves that nobody was invited: any other answer may have been lost on its way back.
          catchError((error: unknown) =>
            concat(
              hasStatus(error, 400, 403, 404) ? this.withdraw(app, id, request) : EMPTY,
              throwError(() => error),
            ),
          ),
        );
      }),
    );
  }

  /** Cancels a meeting to which nobody was invited. If that fails too, the user is still told only of the refusal. */
  private withdraw(app: string, id: MeetingId, request: string): Observable<never> {
    this.unfinished.delete(request);
    return this.api.cancelMeeting(app, id).pipe(
      ignoreElements(),
      catchError(() => EMPTY),
    );
  }
}

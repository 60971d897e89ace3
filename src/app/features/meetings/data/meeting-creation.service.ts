import { inject, Service } from '@angular/core';
import { isPermanentError } from '@core/api/http/http-status';
import { injectDrafts } from '@core/data/drafts/drafts';
import { tryFindStored, sendOrFind } from '@core/data/writing/send-or-find';
import {
  catchError,
  concat,
  concatMap,
  EMPTY,
  ignoreElements,
  map,
  of,
  switchMap,
  tap,
  throwError,
  type Observable,
} from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import type { MeetingBody, MeetingId, MeetingRecord } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import { seriesIdOf } from './recurrence';

interface UnfinishedMeeting {
  meeting: MeetingBody;
  /** `undefined` while it is unknown whether the server has created the meeting. */
  id?: MeetingId;
}

const hasGuests = ({ invited_users }: MeetingRecord) => invited_users.length > 1;

/**
 * Booking takes two requests: the meeting, then its invitations. If only the first succeeds, a meeting without guests
 * remains. The lists hide that meeting, but it blocks its organiser's time. So before creating another meeting, this
 * service looks for that meeting, and either invites its guests or cancels it.
 */
@Service()
export class MeetingCreationService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly drafts = injectDrafts<UnfinishedMeeting, string>('unfinished meeting');

  create(app: string, meeting: MeetingBody, invitees: readonly number[]): Observable<unknown> {
    return this.resolveLastAttempt(app, meeting).pipe(
      switchMap((id) => (id === undefined ? this.createMeeting(app, meeting) : of(id))),
      concatMap((id) => this.invite(app, { meeting, id }, invitees)),
    );
  }

  /**
   * Emits the meeting's id if the last attempt has already created this meeting. If the last attempt has created a
   * different meeting, cancels that meeting.
   */
  private resolveLastAttempt(app: string, meeting: MeetingBody): Observable<MeetingId | undefined> {
    const last = this.drafts.get('last');
    if (!last) return of(undefined);
    const isSame = JSON.stringify(last.meeting) === JSON.stringify(meeting);
    if (isSame && last.id !== undefined) return of(last.id);
    return tryFindStored(this.findWithoutGuests(app, last.meeting)).pipe(
      switchMap((id) => (id === undefined || isSame ? of(id) : this.cancel(app, id).pipe(map(() => undefined)))),
    );
  }

  private createMeeting(app: string, meeting: MeetingBody): Observable<MeetingId> {
    this.drafts.set('last', { meeting });
    const create$ = this.api.createMeeting(app, meeting).pipe(map(({ id }) => id));
    return sendOrFind(create$, this.findWithoutGuests(app, meeting)).pipe(
      tap({ error: (error: unknown) => isPermanentError(error) && this.drafts.delete('last') }),
    );
  }

  private invite(app: string, sent: Required<UnfinishedMeeting>, invitees: readonly number[]): Observable<unknown> {
    this.drafts.set('last', sent);
    return this.api.addMeetingInvitees(app, sent.id, invitees).pipe(
      catchError((error: unknown) => {
        // Reports only the original error to the user, even if the cancellation fails, too.
        const cancel$ = concat(
          this.cancel(app, sent.id).pipe(
            ignoreElements(),
            catchError(() => EMPTY),
          ),
          throwError(() => error),
        );
        if (isPermanentError(error)) return cancel$;
        return tryFindStored(this.api.getMeeting(app, sent.id)).pipe(
          switchMap((meeting) => {
            // If the server doesn't respond, keeps the draft, so that the next attempt continues with this meeting.
            if (!meeting) return throwError(() => error);
            return hasGuests(meeting) ? of(meeting) : cancel$;
          }),
        );
      }),
      tap(() => this.drafts.delete('last')),
    );
  }

  private cancel(app: string, id: MeetingId): Observable<unknown> {
    return this.api.cancelMeeting(app, id).pipe(tap(() => this.drafts.delete('last')));
  }

  /** Searches by start time, subject and message, because the meeting's id is unknown. */
  private findWithoutGuests(app: string, meeting: MeetingBody): Observable<MeetingId | undefined> {
    const isMatch = (candidate: MeetingRecord) =>
      !hasGuests(candidate) &&
      Date.parse(candidate.start) === Date.parse(meeting.start) &&
      candidate.invite_message === meeting.invite_message &&
      (candidate.subject ?? '') === (meeting.subject ?? '');
    return this.api
      .findInList(app, MeetingCategoryEnum.Upcoming, isMatch)
      .pipe(map((candidate) => candidate && seriesIdOf(candidate)));
  }
}

import { inject, Service } from '@angular/core';
import { injectDrafts } from '@core/data/drafts/drafts';
import { map, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import type { MeetingCategory, MeetingId, MeetingRecord, UserMeetingBody } from './meeting.model';
import { meetingRefOf, meetingKey, type MeetingRef } from './recurrence';

const keyOf = (meeting: MeetingRecord) => meetingKey(meetingRefOf(meeting));

const storedNotesOf = ({ notes, tags }: MeetingRecord): UserMeetingBody => ({
  notes: notes ?? '',
  tags: tags.map(({ id }) => id),
});

/** The user's own notes and tags on meetings, which the user can edit on several devices. */
@Service()
export class MeetingNotesService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly drafts = injectDrafts<UserMeetingBody, MeetingId>('notes on meetings');

  /** Returns the draft, or else the stored notes and tags. Templates that call this method update automatically. */
  get(meeting: MeetingRecord): UserMeetingBody {
    return this.drafts.get(keyOf(meeting)) ?? storedNotesOf(meeting);
  }

  isUnsaved(meeting: MeetingRecord): boolean {
    return !!this.drafts.get(keyOf(meeting));
  }

  edit(meeting: MeetingRecord, changes: Partial<UserMeetingBody>): void {
    this.drafts.set(keyOf(meeting), { ...this.get(meeting), ...changes }, storedNotesOf(meeting));
  }

  /** Call whenever meetings have loaded. Merges other devices' changes into the drafts. */
  rebaseDrafts(meetings: readonly MeetingRecord[]): void {
    for (const meeting of meetings) this.drafts.rebase(keyOf(meeting), storedNotesOf(meeting));
  }

  /**
   * Fetches the stored notes and tags, and replaces only what the user has changed on this device. The server accepts
   * notes and tags only together.
   */
  save(
    app: string,
    { meeting: edited, status, ...meetingRef }: MeetingRef & { meeting: UserMeetingBody; status: MeetingCategory },
  ): Observable<UserMeetingBody> {
    return this.drafts.save(meetingKey(meetingRef), {
      read: () =>
        this.api.reloadMeeting(app, meetingRef, status).pipe(map((current) => current && storedNotesOf(current))),
      fallback: edited,
      contentOf: (stored) => stored,
      send: ({ notes, tags }) => {
        const body = { notes: notes.trim(), tags };
        const saved$ =
          'meetingId' in meetingRef
            ? this.api.updateUserMeeting(app, meetingRef.meetingId, body)
            : this.api.updateRecurringUserMeeting(app, meetingRef.recurrenceParentId, meetingRef.originalStart, body);
        return saved$.pipe(map(() => body));
      },
    });
  }
}

import { inject, Service } from '@angular/core';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { injectDrafts } from '@core/drafts/drafts';
import { StepwiseWrites } from '@core/http/unanswered-writes.service';
import { map, switchMap, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import type { MeetingCategory, MeetingId, MeetingRecord, UserMeetingBody } from './meeting.model';
import { addressOf, notesKey, type MeetingAddress } from './recurrence';

const keyOf = (meeting: MeetingRecord) => notesKey(addressOf(meeting));

const storedIn = ({ notes, tags }: MeetingRecord): UserMeetingBody => ({
  notes: notes ?? '',
  tags: tags.map(({ id }) => id),
});

/** Compares what was sent with what is stored: the server trims texts and sorts tags in its own way. */
function isSame(one: UserMeetingBody, other: UserMeetingBody): boolean {
  const plain = ({ notes, tags }: UserMeetingBody) => [notes.trim(), tags.toSorted((a, b) => a - b)];
  return isDeepEqual(plain(one), plain(other));
}

/** The user's own notes and tags on meetings, which they may have open on several devices. */
@Service()
export class MeetingNotesService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly drafts = injectDrafts<UserMeetingBody, MeetingId>('notes on meetings');
  /** What was sent and has no answer. If the server has it after all, that is no change by another device. */
  private readonly unanswered = injectDrafts<UserMeetingBody, MeetingId>('unanswered notes on meetings');
  private readonly underWay = inject(StepwiseWrites);

  /** The notes and tags as typed, or else as stored. A template that calls this is kept up to date. */
  of(meeting: MeetingRecord): UserMeetingBody {
    return this.drafts.get(keyOf(meeting)) ?? storedIn(meeting);
  }

  isUnsaved(meeting: MeetingRecord): boolean {
    return !!this.drafts.get(keyOf(meeting));
  }

  edit(meeting: MeetingRecord, changes: Partial<UserMeetingBody>): void {
    this.drafts.set(keyOf(meeting), { ...this.of(meeting), ...changes }, storedIn(meeting));
  }

  /** Call this with all meetings that arrive: other devices' changes then get into notes that are being written. */
  follow(meetings: readonly MeetingRecord[]): void {
    for (const meeting of meetings) if (this.isUnsaved(meeting)) this.open(keyOf(meeting), meeting);
  }

  /** The server takes notes and tags together. So both are read first, and only what was changed here is replaced. */
  save(
    app: string,
    { meeting: shown, status, ...address }: MeetingAddress & { meeting: UserMeetingBody; status: MeetingCategory },
  ): Observable<UserMeetingBody> {
    const key = notesKey(address);
    const save$ = this.api.getCurrent(app, address, status).pipe(
      switchMap((current) => {
        const typed = current ? this.open(key, current) : (this.drafts.get(key) ?? shown);
        const body = { ...typed, notes: typed.notes.trim() };
        this.unanswered.set(key, typed);
        const saved$ =
          'meetingId' in address
            ? this.api.updateUserMeeting(app, address.meetingId, body)
            : this.api.updateRecurringUserMeeting(app, address.recurrenceParentId, address.originalStart, body);
        return saved$.pipe(
          map(() => {
            this.onStored(key, typed, body);
            return body;
          }),
        );
      }),
    );
    // The page also saves as it closes. The next event, or a reload by the app, waits until this is done.
    return this.underWay.follow(save$);
  }

  private open(key: MeetingId, meeting: MeetingRecord): UserMeetingBody {
    const [sent, stored] = [this.unanswered.get(key), storedIn(meeting)];
    if (sent && isSame(sent, stored)) this.onStored(key, sent, stored);
    return this.drafts.open(key, stored);
  }

  /** Tells the draft what is stored now. Only what was typed after that was sent is still unsaved. */
  private onStored(key: MeetingId, sent: UserMeetingBody, stored: UserMeetingBody): void {
    this.unanswered.delete(key);
    this.drafts.onSaved(key, sent, stored);
  }
}

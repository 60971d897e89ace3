import { inject, Service } from '@angular/core';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { injectDrafts } from '@core/drafts/drafts';
import { givenUpIfSilent } from '@core/http/silence.interceptor';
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

/** The server trims texts, and has an order of its own for tags. */
function isSame(one: UserMeetingBody, other: UserMeetingBody): boolean {
  const plain = ({ notes, tags }: UserMeetingBody) => [notes.trim(), tags.toSorted((a, b) => a - b)];
  return isDeepEqual(plain(one), plain(other));
}

/** The user's own notes and tags on meetings, which they may have open on several devices. */
@Service()
export class MeetingNotesService {
  private readonly api = inject(MeetingBookingApiService);
  private readonly drafts = injectDrafts<UserMeetingBody, MeetingId>('notes on meetings');
  /** What was sent and has no answer. The server may have stored it, and then nobody else has changed the notes. */
  private readonly unanswered = injectDrafts<UserMeetingBody, MeetingId>('unanswered notes on meetings');
  private readonly underWay = inject(StepwiseWrites);

  /** As they are typed, or else as they are stored. To be followed in templates and computed signals. */
  of(meeting: MeetingRecord): UserMeetingBody {
    return this.drafts.get(keyOf(meeting)) ?? storedIn(meeting);
  }

  isUnsaved(meeting: MeetingRecord): boolean {
    return !!this.drafts.get(keyOf(meeting));
  }

  edit(meeting: MeetingRecord, changes: Partial<UserMeetingBody>): void {
    this.drafts.set(keyOf(meeting), { ...this.of(meeting), ...changes }, storedIn(meeting));
  }

  /** To be called with whatever the server has sent. */
  follow(meetings: readonly MeetingRecord[]): void {
    for (const meeting of meetings) if (this.isUnsaved(meeting)) this.open(keyOf(meeting), meeting);
  }

  /** The server takes notes and tags together, so what was not changed here goes out as it has it by now. */
  save(
    app: string,
    { meeting: shown, status, ...address }: MeetingAddress & { meeting: UserMeetingBody; status: MeetingCategory },
  ): Observable<UserMeetingBody> {
    const key = notesKey(address);
    const save$ = givenUpIfSilent(this.api.getCurrent(app, address, status)).pipe(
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
    // A page saves as it closes, and the next event or document waits for that.
    return this.underWay.follow(save$);
  }

  private open(key: MeetingId, meeting: MeetingRecord): UserMeetingBody {
    const [sent, stored] = [this.unanswered.get(key), storedIn(meeting)];
    if (sent && isSame(sent, stored)) this.onStored(key, sent, stored);
    return this.drafts.open(key, stored);
  }

  /** What has been typed since it was sent is from then on a change to what is stored. */
  private onStored(key: MeetingId, sent: UserMeetingBody, stored: UserMeetingBody): void {
    this.unanswered.delete(key);
    this.drafts.onSaved(key, sent, stored);
  }
}

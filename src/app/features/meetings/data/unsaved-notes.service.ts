import { Service } from '@angular/core';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import type { MeetingId, MeetingRecord, UserMeetingBody } from './meeting.model';
import { addressOf, notesKey, type MeetingAddress } from './recurrence';

/** Notes and tags that the server has not taken yet. The next list from it would wipe them out, so they are kept here. */
@Service()
export class UnsavedNotesService {
  private readonly bodies = injectPersonalMap<MeetingId, UserMeetingBody>('notes on meetings');

  of(meeting: MeetingRecord): UserMeetingBody | undefined {
    return this.bodies.get(notesKey(addressOf(meeting)));
  }

  keep(meeting: MeetingRecord, body: UserMeetingBody): void {
    this.bodies.set(notesKey(addressOf(meeting)), body);
  }

  /** Something newer may have been written meanwhile. */
  wereSaved(address: MeetingAddress, body: UserMeetingBody): void {
    if (isDeepEqual(this.bodies.get(notesKey(address)), body)) this.bodies.delete(notesKey(address));
  }
}

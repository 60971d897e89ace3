import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectDrafts } from '@core/drafts/drafts';
import { joinInLine, joinParagraphs, type JoinTexts } from '@core/drafts/merge-changes';
import type { PersonInline } from '@core/people/person-inline.model';
import type { CompanyListItem } from '@features/companies/data/company.model';
import { map } from 'rxjs';
import { MeetingBookingFacadeService } from '../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../data/meeting-booking.actions';
import type { MeetingId, MeetingRecord } from '../data/meeting.model';
import { othersThan } from '../data/participants';
import { draftOf, type MeetingDraft } from './meeting-draft';

/** A form goes by the meeting that it amends. */
export const NEW_MEETING = 'new';

/** All that a form holds. */
export interface UnsentMeeting extends MeetingDraft {
  people: readonly PersonInline[];
  /** Only of a new meeting. */
  company: CompanyListItem | null;
  /** Set by the switch, or by the address that opened the page. Until then the event's rules decide. */
  wantsCompanyForm: boolean | null;
}

export function contentOf(meeting?: MeetingRecord, viewingAs?: number): UnsentMeeting {
  // Their answers are not the form's, and come in while it is open.
  const people = othersThan(viewingAs, meeting?.invited_users ?? []).map(({ response, ...person }) => person);
  return { ...draftOf(meeting), people, company: null, wantsCompanyForm: null };
}

/** Of two texts, both stay. A choice, such as the day, is also held as text. */
export const joinMeetingTexts: JoinTexts = (theirs, mine, field) => {
  if (field === 'invite_message') return joinParagraphs(theirs, mine, field);
  return ['subject', 'suggested_meeting_place'].includes(field) ? joinInLine(theirs, mine, field) : mine;
};

/** Half-written forms, of new meetings and of amendments. */
@Service()
export class UnsentMeetingsService {
  private readonly drafts = injectDrafts<UnsentMeeting, MeetingId>('meeting forms', joinMeetingTexts);
  private sent?: { form: MeetingId; content: UnsentMeeting };

  /** The form whose meeting has arrived. */
  readonly arrived$ = inject(MeetingBookingFacadeService)
    .actionOfType(MeetingBookingPageActions.createMeetingSuccess, MeetingBookingPageActions.updateMeetingSuccess)
    .pipe(map(() => this.sent?.form));

  constructor() {
    this.arrived$.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.sent) this.drafts.onSaved(this.sent.form, this.sent.content);
    });
  }

  get(form: MeetingId): UnsentMeeting | undefined {
    return this.drafts.get(form);
  }

  set(form: MeetingId, content: UnsentMeeting, stored: UnsentMeeting): void {
    this.drafts.set(form, content, stored);
  }

  /** What is written next in this form is another meeting. */
  delete(form: MeetingId): void {
    if (this.sent?.form === form) this.sent = undefined;
    this.drafts.delete(form);
  }

  /** What the form holds over a fresh copy of its meeting. Of two new texts both stay, but a choice made here stands. */
  open(form: MeetingId, fresh: UnsentMeeting): UnsentMeeting {
    const [typed, before] = [this.drafts.get(form), this.drafts.before(form)];
    if (!typed || !before) return fresh;
    // Somebody who has a new picture is still the same guest.
    const known = new Map([...before.people, ...typed.people].map((person) => [person.id, person]));
    const stored = { ...fresh, people: fresh.people.map((person) => known.get(person.id) ?? person) };

    const { subject, suggested_meeting_place, invite_message, people, ...choices } = this.drafts.changes(form);
    // The time was chosen for the day.
    const { date, time } = 'date' in choices || 'time' in choices ? typed : stored;
    const content = this.drafts.open(form, { ...stored, ...choices, date, time });
    this.drafts.delete(form);
    this.drafts.set(form, content, stored);
    return content;
  }

  onSend(form: MeetingId, content: UnsentMeeting): void {
    this.sent = { form, content };
  }
}

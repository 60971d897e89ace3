import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectDrafts } from '@core/data/drafts/drafts';
import { joinInLine, joinParagraphs, type JoinTexts } from '@core/data/drafts/merge-changes';
import type { PersonInline } from '@core/people/person-inline.model';
import type { CompanyListItem } from '@features/companies/data/company.model';
import { defer, map, tap, type Observable } from 'rxjs';
import { MeetingBookingFacadeService } from '../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../data/meeting-booking.actions';
import type { MeetingId, MeetingRecord } from '../data/meeting.model';
import { othersThan } from '../data/participants';
import { draftOf, type MeetingDraft } from './meeting-draft';

/** Names the form of a new meeting. The others are named by the meeting that they change. */
export const NEW_MEETING = 'new';

/** Whom a new meeting is for: a company, or else the first of its people. */
export interface Guest {
  companyId?: number;
  personId?: number;
}

/** Names the words for a guest, while the form of a new meeting is in use for another. */
function waitingFor({ companyId, personId }: Guest): string {
  if (companyId !== undefined) return `${NEW_MEETING} with company ${companyId}`;
  return personId === undefined ? NEW_MEETING : `${NEW_MEETING} with person ${personId}`;
}

/** All that a form holds. */
export interface UnsentMeeting extends MeetingDraft {
  people: readonly PersonInline[];
  /** Only for a new meeting. */
  company: CompanyListItem | null;
  /** Set by the switch, or by the address that opened the page. Until then the event's rules decide. */
  wantsCompanyForm: boolean | null;
}

export function contentOf(meeting?: MeetingRecord, viewingAs?: number): UnsentMeeting {
  // Leaves out the people's answers: one that arrives while the form is open would count as a change to it.
  const people = othersThan(viewingAs, meeting?.invited_users ?? []).map(({ response, ...person }) => person);
  return { ...draftOf(meeting), people, company: null, wantsCompanyForm: null };
}

/** If two devices have changed a text, both versions stay. Of a choice, such as the day, the one made here stays. */
export const joinMeetingTexts: JoinTexts = (theirs, mine, field) => {
  if (field === 'invite_message') return joinParagraphs(theirs, mine, field);
  return ['subject', 'suggested_meeting_place'].includes(field) ? joinInLine(theirs, mine, field) : mine;
};

/** Half-written forms, of new meetings and of amendments. */
@Service()
export class UnsentMeetingsService {
  private readonly drafts = injectDrafts<UnsentMeeting, MeetingId>('meeting forms', joinMeetingTexts);
  private sent?: { form: MeetingId; content: UnsentMeeting };

  /** Emits the form whose meeting the server has taken. */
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

  /** What the form held before its user changed it. */
  before(form: MeetingId): UnsentMeeting | undefined {
    return this.drafts.find(form)?.base;
  }

  set(form: MeetingId, content: UnsentMeeting, stored: UnsentMeeting): void {
    this.drafts.set(form, content, stored);
  }

  /** Brings the words for this guest into the form of a new meeting. Those for another wait until that one is met. */
  turnTo(guest: Guest): void {
    const { company, people } = this.get(NEW_MEETING) ?? contentOf();
    this.move(NEW_MEETING, waitingFor({ companyId: company?.id, personId: people[0]?.id }));
    this.move(waitingFor(guest), NEW_MEETING);
  }

  /** Forgets what was typed. An answer to it that is still to come no longer concerns this form. */
  delete(form: MeetingId): void {
    if (this.sent?.form === form) this.sent = undefined;
    this.drafts.delete(form);
  }

  /** Puts the changes made here into a fresh copy of the meeting. Two new texts both stay; a choice made here wins. */
  open(form: MeetingId, fresh: UnsentMeeting): UnsentMeeting {
    const keepTime = this.keepTime(form);
    this.drafts.open(form, this.withKnownPeople(form, fresh));
    keepTime();
    return this.drafts.get(form) ?? fresh;
  }

  /** Call this before an amended meeting is sent: others, or its user on another device, may have changed it since. */
  readAnew(
    form: MeetingId,
    held: MeetingRecord,
    read: () => Observable<MeetingRecord | undefined>,
    viewingAs?: number,
  ): Observable<{ current: MeetingRecord; hasClash: boolean }> {
    return defer(() => {
      const keepTime = this.keepTime(form);
      const fresh = (meeting: MeetingRecord) => this.withKnownPeople(form, contentOf(meeting, viewingAs));
      return this.drafts.readAnew(form, { read, held, contentOf: fresh }).pipe(tap(keepTime));
    });
  }

  onSend(form: MeetingId, content: UnsentMeeting): void {
    this.drafts.onSend(form, content);
    this.sent = { form, content };
  }

  private move(from: string, to: string): void {
    this.drafts.move(from, to);
    if (this.sent?.form === from) this.sent = { ...this.sent, form: to };
  }

  /** People are compared in every detail. Those who were there before keep theirs: a new picture makes no new guest. */
  private withKnownPeople(form: MeetingId, fresh: UnsentMeeting): UnsentMeeting {
    const { base, content } = this.drafts.find(form) ?? {};
    const known = new Map([base, content].flatMap((held) => held?.people ?? []).map((person) => [person.id, person]));
    return { ...fresh, people: fresh.people.map((person) => known.get(person.id) ?? person) };
  }

  /** A time is chosen for its day, so the two are kept together, also if only one of them was changed here. */
  private keepTime(form: MeetingId): () => void {
    const changes = this.drafts.changes(form);
    const typed = this.drafts.get(form);
    return () => {
      const merged = this.drafts.get(form);
      if (typed && merged && ('date' in changes || 'time' in changes))
        this.drafts.set(form, { ...merged, date: typed.date, time: typed.time });
    };
  }
}

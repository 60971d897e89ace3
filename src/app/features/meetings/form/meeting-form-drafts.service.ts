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
import { inviteesExcept } from '../data/participants';
import { fieldValuesOf, type MeetingFieldValues } from './meeting-field-values';

/** The draft id of a new meeting. For an existing meeting, the draft id is its `meetingKey`. */
export const NEW_MEETING_DRAFT_ID = 'new';

/** The company that a new meeting is with, or else the first invited person. */
export interface Guest {
  companyId?: number;
  personId?: number;
}

/** The id under which a new meeting's draft is kept while the form shows a draft for another guest. */
function inactiveDraftId({ companyId, personId }: Guest): string {
  if (companyId !== undefined) return `${NEW_MEETING_DRAFT_ID} with company ${companyId}`;
  return personId === undefined ? NEW_MEETING_DRAFT_ID : `${NEW_MEETING_DRAFT_ID} with person ${personId}`;
}

/** The form's content: the values of its fields, the people and the company. */
export interface MeetingFormValues extends MeetingFieldValues {
  people: readonly PersonInline[];
  /** Set only for a new meeting. */
  company: CompanyListItem | null;
  /** Whether the form is for inviting a company. `null`: the event's settings decide. */
  wantsCompanyForm: boolean | null;
}

export function formValuesOf(meeting?: MeetingRecord, viewingAs?: number): MeetingFormValues {
  // Excludes the invitees' responses. Otherwise, each new response would count as a change to the form.
  const people = inviteesExcept(viewingAs, meeting?.invited_users ?? []).map(({ response, ...person }) => person);
  return { ...fieldValuesOf(meeting), people, company: null, wantsCompanyForm: null };
}

/** If a text field has changed on two devices, keeps both versions. For other fields, keeps this device's value. */
export const joinMeetingTexts: JoinTexts = (theirs, mine, field) => {
  if (field === 'invite_message') return joinParagraphs(theirs, mine, field);
  return ['subject', 'suggested_meeting_place'].includes(field) ? joinInLine(theirs, mine, field) : mine;
};

/** The drafts of the meeting form, for new and existing meetings. */
@Service()
export class MeetingFormDrafts {
  private readonly drafts = injectDrafts<MeetingFormValues, MeetingId>('meeting forms', joinMeetingTexts);
  /** The last draft that was sent. */
  private sentDraft?: { draftId: MeetingId; content: MeetingFormValues };

  /** Emits the draft's id when the server has saved its meeting. */
  readonly saved$ = inject(MeetingBookingFacadeService)
    .actionOfType(MeetingBookingPageActions.createMeetingSuccess, MeetingBookingPageActions.updateMeetingSuccess)
    .pipe(map(() => this.sentDraft?.draftId));

  constructor() {
    this.saved$.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.sentDraft) this.drafts.onSaved(this.sentDraft.draftId, this.sentDraft.content);
    });
  }

  get(draftId: MeetingId): MeetingFormValues | undefined {
    return this.drafts.get(draftId);
  }

  /** The form's content before the user's changes. */
  getInitial(draftId: MeetingId): MeetingFormValues | undefined {
    return this.drafts.find(draftId)?.base;
  }

  set(draftId: MeetingId, content: MeetingFormValues, initial: MeetingFormValues): void {
    this.drafts.set(draftId, content, initial);
  }

  /** Switches the form of a new meeting to the draft for this guest. Keeps the draft for the previous guest. */
  switchGuest(guest: Guest): void {
    const { company, people } = this.get(NEW_MEETING_DRAFT_ID) ?? formValuesOf();
    this.move(NEW_MEETING_DRAFT_ID, inactiveDraftId({ companyId: company?.id, personId: people[0]?.id }));
    this.move(inactiveDraftId(guest), NEW_MEETING_DRAFT_ID);
  }

  /** Deletes the draft. If it is being sent, the response no longer affects the form. */
  delete(draftId: MeetingId): void {
    if (this.sentDraft?.draftId === draftId) this.sentDraft = undefined;
    this.drafts.delete(draftId);
  }

  /** Merges the user's changes into the latest version of the meeting, and returns the result. */
  rebase(draftId: MeetingId, latest: MeetingFormValues): MeetingFormValues {
    const restoreTime = this.createTimeRestorer(draftId);
    this.drafts.rebase(draftId, this.withKnownPeople(draftId, latest));
    restoreTime();
    return this.drafts.get(draftId) ?? latest;
  }

  /**
   * Call before sending changes to an existing meeting, because it may have changed on the server. Merges the user's
   * changes into the latest version. `hasClash` is `true` if the same field has changed in the form and on the server.
   */
  readAndRebase(
    draftId: MeetingId,
    existing: MeetingRecord,
    read: () => Observable<MeetingRecord | undefined>,
    viewingAs?: number,
  ): Observable<{ current: MeetingRecord; hasClash: boolean }> {
    return defer(() => {
      const restoreTime = this.createTimeRestorer(draftId);
      const latest = (meeting: MeetingRecord) => this.withKnownPeople(draftId, formValuesOf(meeting, viewingAs));
      return this.drafts.readAndRebase(draftId, { read, fallback: existing, contentOf: latest }).pipe(tap(restoreTime));
    });
  }

  onSend(draftId: MeetingId, content: MeetingFormValues): void {
    this.drafts.onSend(draftId, content);
    this.sentDraft = { draftId, content };
  }

  private move(from: string, to: string): void {
    this.drafts.move(from, to);
    if (this.sentDraft?.draftId === from) this.sentDraft = { ...this.sentDraft, draftId: to };
  }

  /**
   * For people who are already in the draft, uses the draft's records. The merge compares whole records, so a new
   * profile photo would otherwise count as another person.
   */
  private withKnownPeople(draftId: MeetingId, latest: MeetingFormValues): MeetingFormValues {
    const { base, content } = this.drafts.find(draftId) ?? {};
    const known = new Map([base, content].flatMap((form) => form?.people ?? []).map((person) => [person.id, person]));
    return { ...latest, people: latest.people.map((person) => known.get(person.id) ?? person) };
  }

  /**
   * Call before a merge, and call the returned function after it. If the user has changed the date or the time, that
   * function restores both, because the selected time is only valid on the selected date.
   */
  private createTimeRestorer(draftId: MeetingId): () => void {
    const changes = this.drafts.changedFields(draftId);
    const draft = this.drafts.get(draftId);
    return () => {
      const merged = this.drafts.get(draftId);
      if (draft && merged && ('date' in changes || 'time' in changes))
        this.drafts.set(draftId, { ...merged, date: draft.date, time: draft.time });
    };
  }
}

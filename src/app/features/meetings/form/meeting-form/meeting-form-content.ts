import { computed, DestroyRef, effect, inject, signal, untracked, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router, type Params } from '@angular/router';
import { parseWholeId } from '@core/api/http/api-path';
import { keepCaret } from '@core/interaction/keep-caret';
import type { PersonInline } from '@core/people/person-inline.model';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { MEETING_BOOKING_QUERY_PARAMS } from '@core/routing/route-paths';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import type { CompanyListItem } from '@features/companies/data/company.model';
import { finalize, Subject, takeUntil } from 'rxjs';
import type { MeetingId, MeetingRecord } from '../../data/meeting.model';
import { meetingRefOf, meetingKey } from '../../data/recurrence';
import type { MeetingFieldValues } from '../meeting-field-values';
import { createMeetingFields } from '../meeting-fields';
import {
  formValuesOf,
  NEW_MEETING_DRAFT_ID,
  MeetingFormDrafts,
  type Guest,
  type MeetingFormValues,
} from '../meeting-form-drafts.service';
import { MeetingFormService } from '../meeting-form.service';

/**
 * The content of the meeting form: its fields, people and company. `initial` is the content without the user's changes,
 * and `current` is the content with them, which `MeetingFormDrafts` stores. `fields` always shows `current`. Create
 * this object in an injection context.
 */
export class MeetingFormContent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly meetingFormService = inject(MeetingFormService);
  private readonly router = inject(Router);
  private readonly drafts = inject(MeetingFormDrafts);

  readonly draftId = computed<MeetingId>(() => {
    const meeting = this.existingMeeting();
    return meeting ? meetingKey(meetingRefOf(meeting)) : NEW_MEETING_DRAFT_ID;
  });
  /** The initial content of a new meeting: empty, or with the preselected person or company. */
  private readonly initialNewMeeting = signal(formValuesOf());
  readonly initial = computed(() => {
    const meeting = this.existingMeeting();
    return meeting ? formValuesOf(meeting, this.myUserId()) : this.initialNewMeeting();
  });
  readonly current = computed(() => this.drafts.get(this.draftId()) ?? this.initial());
  readonly isChanged = computed(() => !!this.drafts.get(this.draftId()));

  readonly fields = createMeetingFields();
  readonly isPreselecting = signal(false);
  /** Emits when the form switches to another meeting, or discards the user's changes. */
  readonly restarted$ = new Subject<void>();

  constructor(
    private readonly existingMeeting: Signal<MeetingRecord | undefined>,
    private readonly myUserId: Signal<number | undefined>,
  ) {
    // Merges the user's changes into the latest version of the meeting.
    effect(() => {
      const draftId = this.draftId();
      const initial = this.initial();
      if (this.existingMeeting()) untracked(() => this.drafts.rebase(draftId, initial));
    });
    effect(() => {
      this.draftId();
      untracked(() => this.restart());
    });
    effect(() => {
      this.current();
      untracked(() => this.updateFields());
    });
    this.fields.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.changeFromFields());
    effect(() => {
      if (this.router.currentNavigation()) return;
      const { queryParams } = this.router.routerState.snapshot.root;
      untracked(() => this.preselectFromUrl(queryParams));
    });
  }

  changePeople(people: readonly PersonInline[]): void {
    // Clears the date and time of a new meeting, because they were selected for the previous invitees.
    this.change(this.existingMeeting() ? { people } : withPeople(people));
  }

  changeCompany(company: CompanyListItem | undefined): void {
    this.change(withCompany(company));
  }

  /** Deletes the user's changes. A new meeting loses its preselected person or company, too. */
  clear(wantsCompanyForm = this.current().wantsCompanyForm): void {
    this.drafts.delete(this.draftId());
    if (!this.existingMeeting()) this.initialNewMeeting.set({ ...formValuesOf(), wantsCompanyForm });
    this.restart();
  }

  /**
   * Switches between the forms for meeting people and for meeting a company. Keeps only the subject and the message.
   */
  switchForm(wantsCompanyForm: boolean): void {
    const { subject, invite_message } = this.current();
    this.clear(wantsCompanyForm);
    if (subject || invite_message) this.change({ subject, invite_message });
  }

  private restart(): void {
    // A draft from an earlier visit has its own initial content, with the person who was preselected then.
    if (!this.existingMeeting())
      this.initialNewMeeting.update((initial) => this.drafts.getInitial(NEW_MEETING_DRAFT_ID) ?? initial);
    this.fields.reset(this.current());
    this.restarted$.next();
  }

  private change(changes: Partial<MeetingFormValues>): void {
    this.drafts.set(this.draftId(), { ...this.current(), ...changes }, this.initial());
    this.updateFields();
  }

  private changeFromFields(): void {
    const values = this.fields.getRawValue();
    const isRecurrenceRemoved = this.current().recurrence_pattern && !values.recurrence_pattern;
    this.change(isRecurrenceRemoved ? { ...values, last_spawn_date: '' } : values);
  }

  /** Updates only the fields whose values differ from `current`. */
  private updateFields(): void {
    const content: MeetingFieldValues = this.current();
    const names = Object.keys(this.fields.controls) as (keyof MeetingFieldValues)[];
    const outdated = names.filter((name) => !isDeepEqual(this.fields.controls[name].value, content[name]));
    if (outdated.length === 0) return;
    keepCaret(() => this.fields.patchValue(Object.fromEntries(outdated.map((name) => [name, content[name]]))));
  }

  /**
   * Preselects the person or company in the URL's query. Removes the query, so that a reload or the browser's Back
   * button doesn't preselect them again.
   */
  private preselectFromUrl(query: Params): void {
    if (Object.keys(query).length === 0) return;
    rewriteQuery(this.router, {});
    const companyId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.companyId]);
    const personId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.personId]);
    if (!this.existingMeeting() && (companyId ?? personId) !== undefined) this.preselect({ companyId, personId });
  }

  private preselect(guest: Guest): void {
    this.drafts.switchGuest(guest);
    this.initialNewMeeting.set(formValuesOf());
    this.restart();
    // If there is a draft for this guest, it already contains the guest.
    const { company, people } = this.current();
    if (company || people.length > 0) return;

    this.isPreselecting.set(true);
    this.meetingFormService
      .getGuest(guest)
      .pipe(
        takeUntil(this.restarted$),
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.isPreselecting.set(false)),
      )
      .subscribe(({ company, person }) => {
        if (!company && !person) return;
        const preselected = {
          wantsCompanyForm: company ? true : null,
          ...(company && withCompany(company)),
          ...(person && person.id !== this.myUserId() && withPeople([person])),
        };
        if (this.isChanged()) this.change(preselected);
        else this.initialNewMeeting.update((initial) => ({ ...initial, ...preselected }));
      });
  }
}

const withPeople = (people: readonly PersonInline[]) => ({ people, date: '', time: null });

const withCompany = (company: CompanyListItem | undefined) => ({
  ...withPeople([]),
  company: company ?? null,
  suggested_meeting_place: company?.location?.[0]?.location_name ?? '',
});

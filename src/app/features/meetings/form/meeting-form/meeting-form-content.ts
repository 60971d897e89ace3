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
import { addressOf, notesKey } from '../../data/recurrence';
import type { MeetingDraft } from '../meeting-draft';
import { createMeetingFields } from '../meeting-fields';
import { MeetingFormService } from '../meeting-form.service';
import {
  contentOf,
  NEW_MEETING,
  UnsentMeetingsService,
  type Guest,
  type UnsentMeeting,
} from '../unsent-meetings.service';

/** The content of the meeting form: its fields, people and company. Create it in a component's field. */
export class MeetingFormContent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly meetingFormService = inject(MeetingFormService);
  private readonly router = inject(Router);
  private readonly unsent = inject(UnsentMeetingsService);

  readonly formId = computed<MeetingId>(() => {
    const meeting = this.existingMeeting();
    return meeting ? notesKey(addressOf(meeting)) : NEW_MEETING;
  });
  /** The initial content of a new meeting: empty, or with the preselected person or company. */
  private readonly newMeeting = signal(contentOf());
  /** The content without the user's changes. */
  readonly initial = computed(() => {
    const meeting = this.existingMeeting();
    return meeting ? contentOf(meeting, this.myUserId()) : this.newMeeting();
  });
  /** The content with the user's changes. */
  readonly current = computed(() => this.unsent.get(this.formId()) ?? this.initial());
  readonly isChanged = computed(() => !!this.unsent.get(this.formId()));

  /** Always show the current content. */
  readonly fields = createMeetingFields();
  readonly isPreselecting = signal(false);
  /** Emits when the form shows another meeting, or the same one without the user's changes. */
  readonly restarted$ = new Subject<void>();

  constructor(
    private readonly existingMeeting: Signal<MeetingRecord | undefined>,
    private readonly myUserId: Signal<number | undefined>,
  ) {
    // Merges the user's changes into the latest version of the meeting.
    effect(() => {
      const formId = this.formId();
      const initial = this.initial();
      if (this.existingMeeting()) untracked(() => this.unsent.open(formId, initial));
    });
    effect(() => {
      this.formId();
      untracked(() => this.restart());
    });
    effect(() => {
      this.current();
      untracked(() => this.updateFields());
    });
    this.fields.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.readFields());
    effect(() => {
      if (this.router.currentNavigation()) return;
      const { queryParams } = this.router.routerState.snapshot.root;
      untracked(() => this.takeQuery(queryParams));
    });
  }

  changePeople(people: readonly PersonInline[]): void {
    // The time of a new meeting was chosen from the free times of the earlier people, so it is cleared.
    this.change(this.existingMeeting() ? { people } : withPeople(people));
  }

  changeCompany(company: CompanyListItem | undefined): void {
    this.change(withCompany(company));
  }

  /** Drops the user's changes. */
  clear(wantsCompanyForm = this.current().wantsCompanyForm): void {
    this.unsent.delete(this.formId());
    if (!this.existingMeeting()) this.newMeeting.set({ ...contentOf(), wantsCompanyForm });
    this.restart();
  }

  /** Switches a new meeting between people and companies. Only the texts for the guests are kept. */
  switchForm(wantsCompanyForm: boolean): void {
    const { subject, invite_message } = this.current();
    this.clear(wantsCompanyForm);
    if (subject || invite_message) this.change({ subject, invite_message });
  }

  private restart(): void {
    // A draft from an earlier visit can be reverted to its own initial content, with the person preselected then.
    if (!this.existingMeeting()) this.newMeeting.update((content) => this.unsent.before(NEW_MEETING) ?? content);
    this.fields.reset(this.current());
    this.restarted$.next();
  }

  private change(changes: Partial<UnsentMeeting>): void {
    this.unsent.set(this.formId(), { ...this.current(), ...changes }, this.initial());
    this.updateFields();
  }

  private readFields(): void {
    const values = this.fields.getRawValue();
    const endsRecurrence = this.current().recurrence_pattern && !values.recurrence_pattern;
    this.change(endsRecurrence ? { ...values, last_spawn_date: '' } : values);
  }

  /** Changes only the fields that differ from the content. */
  private updateFields(): void {
    const content: MeetingDraft = this.current();
    const names = Object.keys(this.fields.controls) as (keyof MeetingDraft)[];
    const outdated = names.filter((name) => !isDeepEqual(this.fields.controls[name].value, content[name]));
    if (outdated.length === 0) return;
    keepCaret(() => this.fields.patchValue(Object.fromEntries(outdated.map((name) => [name, content[name]]))));
  }

  /** Preselects the guest in the URL. Removes the query, so that a reload or Back doesn't preselect the guest again. */
  private takeQuery(query: Params): void {
    if (Object.keys(query).length === 0) return;
    rewriteQuery(this.router, {});
    const companyId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.companyId]);
    const personId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.personId]);
    if (!this.existingMeeting() && (companyId ?? personId) !== undefined) this.preselect({ companyId, personId });
  }

  private preselect(guest: Guest): void {
    this.unsent.turnTo(guest);
    this.newMeeting.set(contentOf());
    this.restart();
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
        const chosen = {
          wantsCompanyForm: company ? true : null,
          ...(company && withCompany(company)),
          ...(person && person.id !== this.myUserId() && withPeople([person])),
        };
        if (this.isChanged()) this.change(chosen);
        else this.newMeeting.update((content) => ({ ...content, ...chosen }));
      });
  }
}

const withPeople = (people: readonly PersonInline[]) => ({ people, date: '', time: null });

const withCompany = (company: CompanyListItem | undefined) => ({
  ...withPeople([]),
  company: company ?? null,
  suggested_meeting_place: company?.location?.[0]?.location_name ?? '',
});

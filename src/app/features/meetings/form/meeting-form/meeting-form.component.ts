import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import { Router, type Params } from '@angular/router';
import { parseWholeId } from '@core/api/api-path';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { keepCaret } from '@core/focus/keep-caret';
import { ToastService } from '@core/notifications/toast.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { MEETING_BOOKING_QUERY_PARAMS } from '@core/routing/route-paths';
import { localDayKey, toDate } from '@core/time/local-day';
import { injectNow } from '@core/time/ticker.service';
import { UnderWay } from '@core/writing/under-way.service';
import type { CompanyListItem } from '@features/companies/data/company.model';
import type { RondeloRoom } from '@features/video-calls/rooms/data/rondelo.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import { GrowingDirective } from '@shared/forms/growing.directive';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { filter, finalize, merge, Subject, switchMap, takeUntil } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type {
  MeetingId,
  MeetingLocation,
  MeetingPageConfig,
  MeetingRecord,
  MeetingTimeRange,
} from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingTypeEnum } from '../../data/meeting.wire';
import { othersThan } from '../../data/participants';
import { addressOf, notesKey, RECURRENCE_PRESETS } from '../../data/recurrence';
import { MeetingBookingFormSectionComponent } from '../../ui/booking-row/meeting-booking-form-section.component';
import { MeetingBookingRowComponent } from '../../ui/booking-row/meeting-booking-row.component';
import { MeetingsCompanySelectComponent } from '../company-select/company-select.component';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { InfoMessageComponent } from '../info-message/info-message.component';
import {
  draftOf,
  endOn,
  headingOf,
  inheritsRecurrence,
  isCalendarDate,
  prepareMeeting,
  SUBJECT_LENGTH,
  type MeetingDraft,
} from '../meeting-draft';
import { createMeetingFields } from '../meeting-fields';
import { MeetingFormService } from '../meeting-form.service';
import { MeetingsPaginatedPeopleSelectComponent } from '../people-select/people-select.component';
import { MeetingPlaceFieldsComponent } from '../place-fields/place-fields.component';
import { isTaken } from '../range-selection';
import { contentOf, NEW_MEETING, UnsentMeetingsService, type UnsentMeeting } from '../unsent-meetings.service';

/** Invites people or a company's representatives to a meeting, or amends a meeting, a series or an occurrence. */
@Component({
  selector: 'pv-meeting-form',
  imports: [
    BusyDirective,
    FieldButtonComponent,
    FormFieldErrorsComponent,
    GrowingDirective,
    InfoMessageComponent,
    IonButton,
    MeetingBookingFormSectionComponent,
    MeetingBookingRowComponent,
    MeetingPlaceFieldsComponent,
    MeetingsCompanySelectComponent,
    MeetingsPaginatedPeopleSelectComponent,
    ReactiveFormsModule,
    TranslatePipe,
    UnsavedChangesComponent,
  ],
  templateUrl: './meeting-form.component.html',
  styleUrl: './meeting-form.component.scss',
})
export class MeetingFormComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly meetingFormService = inject(MeetingFormService);
  protected readonly meetingService = inject(MeetingService);
  private readonly router = inject(Router);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toastService = inject(ToastService);
  private readonly underWay = inject(UnderWay);
  private readonly unsent = inject(UnsentMeetingsService);
  private readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  private readonly now = injectNow(60_000);

  readonly existingMeeting = input<MeetingRecord>();
  readonly myUserId = input<number>();
  readonly locations = input.required<readonly MeetingLocation[]>();
  /** All the event's networking rooms. */
  readonly vavurIdizovis = input<readonly RondeloRoom[]>();
  readonly meetingConfig = input.required<MeetingPageConfig>();
  readonly goToMyMeetings = output();
  readonly meetingSaved = output();

  private readonly scroller = viewChild<ElementRef<HTMLElement>>('scroller');
  private readonly subject = viewChild<ElementRef<HTMLElement>>('subject');
  private readonly day = viewChild<ElementRef<HTMLInputElement>>('day');
  private readonly peopleSelect = viewChild(MeetingsPaginatedPeopleSelectComponent);

  protected readonly subjectLength = SUBJECT_LENGTH;
  protected readonly recurrenceOptions = RECURRENCE_PRESETS;
  protected readonly form = createMeetingFields();
  protected readonly isPreselecting = signal(false);
  protected readonly isChoosingTime = signal(false);

  private readonly cleared$ = new Subject<void>();
  private readonly cancelled$ = new Subject<void>();
  private readonly formId = computed<MeetingId>(() => {
    const meeting = this.existingMeeting();
    return meeting ? notesKey(addressOf(meeting)) : NEW_MEETING;
  });

  /** What the form of a new meeting holds until the user changes it: nothing, or the person whom they came to meet. */
  private readonly blank = signal(contentOf());
  private readonly stored = computed(() => {
    const meeting = this.existingMeeting();
    return meeting ? contentOf(meeting, this.myUserId()) : this.blank();
  });
  private readonly content = computed(() => this.unsent.get(this.formId()) ?? this.stored());
  /** Of an amendment, which may have been left long ago, and would go out with the next one. */
  protected readonly hasUnsentChanges = computed(
    () => !!this.existingMeeting() && !!this.unsent.get(this.formId()) && !this.meetingService.isSending(),
  );
  /** What the fields showed last. A difference from it is what the user has just changed. */
  private shown = contentOf();

  protected readonly selectedPeople = computed(() => this.content().people);
  protected readonly selectedCompany = computed(() => this.content().company ?? undefined);

  /**
   * The content, with the type of meeting that the event's rules demand. These may arrive late, so they are not written
   * into the fields, where they would replace what was typed.
   */
  protected readonly draft = computed<UnsentMeeting>(() => {
    const { meeting_type } = this.meetingConfig();
    const isImposed = !this.existingMeeting() && meeting_type && meeting_type !== MeetingTypeEnum.Both;
    return isImposed ? { ...this.content(), meeting_type } : this.content();
  });

  protected readonly formHeading = computed(() => headingOf(this.existingMeeting()));
  protected readonly companyId = computed(() => (this.existingMeeting()?.company ?? this.selectedCompany())?.id);
  protected readonly hasDate = computed(() => isCalendarDate(this.content().date));

  protected readonly isCompanyForm = computed(() => {
    const { delegate_to_delegate, delegate_to_exhibitor } = this.meetingConfig();
    return (
      !this.existingMeeting() && (this.content().wantsCompanyForm ?? (!!delegate_to_exhibitor && !delegate_to_delegate))
    );
  });

  protected readonly canSwitch = computed(() => {
    const { delegate_to_delegate, delegate_to_exhibitor } = this.meetingConfig();
    return !this.existingMeeting() && delegate_to_delegate && delegate_to_exhibitor;
  });

  protected readonly showsPeople = computed(
    () => !this.isCompanyForm() || !!this.selectedCompany() || this.selectedPeople().length > 0,
  );

  /** An amended meeting may keep its room even when that is no longer offered. */
  protected readonly rooms = computed(() => {
    const areAllowed = this.settings()?.tavrix_enabled && this.meetingConfig().vavur_idizovis_allowed;
    const offered = areAllowed ? (this.vavurIdizovis() ?? []) : [];
    const own = this.existingMeeting()?.rondelo_room;
    return own && !offered.some(({ id }) => id === own.id) ? [...offered, own] : offered;
  });

  protected readonly dateLimits = computed(() => {
    const { start, end } = this.settings() ?? {};
    return {
      min: localDayKey(Math.max(this.now(), start ? toDate(start).getTime() : 0)),
      max: end && localDayKey(end),
    };
  });

  constructor() {
    effect(() => {
      const [formId, stored] = [this.formId(), this.stored()];
      if (this.existingMeeting()) untracked(() => this.unsent.open(formId, stored));
    });
    effect(() => {
      this.formId();
      untracked(() => this.restart());
    });
    effect(() => {
      this.content();
      untracked(() => this.show());
    });
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      const typed = { ...this.shown, ...this.form.getRawValue() };
      if (this.shown.recurrence_pattern && !typed.recurrence_pattern) typed.last_spawn_date = '';
      this.change(typed);
    });

    effect(() => {
      if (this.router.currentNavigation()) return;
      const { queryParams } = this.router.routerState.snapshot.root;
      untracked(() => this.takeQuery(queryParams));
    });

    effect(() => {
      const { date, recurrence_pattern, last_spawn_date } = this.form.controls;
      const ownsRecurrence = !inheritsRecurrence(this.existingMeeting());
      enableIf(date, this.selectedPeople().length > 0);
      enableIf(recurrence_pattern, ownsRecurrence && this.hasDate());
      enableIf(last_spawn_date, ownsRecurrence && !!this.content().recurrence_pattern);
    });

    // Empties the form once its meeting is sent, unless the user has opened another meeting or typed on meanwhile.
    this.unsent.arrived$
      .pipe(
        filter((formId) => formId === this.formId() && !this.unsent.get(formId)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.clearForm();
        this.meetingSaved.emit();
      });
  }

  /** Puts the caret into the first field. The form may be open already, and scrolled down. */
  takeCaret(): void {
    this.scroller()?.nativeElement.scrollTo({ top: 0 });
    this.subject()?.nativeElement.focus({ preventScroll: true });
  }

  protected leave(): void {
    this.clearForm();
    this.goToMyMeetings.emit();
  }

  protected clearForm(): void {
    this.cancelled$.next();
    const { wantsCompanyForm } = this.content();
    this.unsent.delete(this.formId());
    if (!this.existingMeeting()) this.blank.set({ ...contentOf(), wantsCompanyForm });
    this.restart();
  }

  protected switchForm(): void {
    const wantsCompanyForm = !this.isCompanyForm();
    const { subject, invite_message } = this.content();
    this.clearForm();
    this.blank.update((blank) => ({ ...blank, wantsCompanyForm }));
    if (subject || invite_message) this.change({ subject, invite_message });
  }

  protected onChangePerson(people: readonly PersonInline[]): void {
    // If a new meeting gets other people, its time is cleared: it was chosen from when the earlier ones are free.
    this.change(this.existingMeeting() ? { people } : withPeople(people));
  }

  protected onChangeCompany(company: CompanyListItem | undefined): void {
    this.change(withCompany(company));
  }

  protected selectTime(): void {
    const { people, date } = this.content();
    if (people.length === 0) this.toastService.error('MEETING_ERROR_NO_PERSON_SELECTED');
    if (people.length === 0 || this.isChoosingTime() || !this.hasFittingDate()) return;

    this.isChoosingTime.set(true);
    this.meetingFormService
      .getAvailability(people, date)
      .pipe(
        switchMap((availability) => {
          const [ownTime, meetingId] = [this.ownTimeOn(date), this.existingMeeting()?.id];
          const { time } = this.content();
          const isLost = (range: MeetingTimeRange) =>
            // It was chosen for another day, and on this one it is over.
            (date !== this.stored().date && Date.parse(endOn(date, range)) <= Date.now()) ||
            // Only a group may be asked when busy.
            (people.length === 1 && isTaken(range, { date, slots: availability, previous: ownTime, meetingId }));
          if (time && isLost(time)) this.form.patchValue({ time: null });
          return this.meetingFormService.openTimePickerDialog({
            people,
            availability,
            selectedDate: date,
            previouslySelected: this.content().time ?? undefined,
            ownTime,
            meetingId,
          });
        }),
        // Once the date is changed, the free times of the earlier one are of no use.
        takeUntil(merge(this.cleared$, this.form.controls.date.valueChanges)),
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.isChoosingTime.set(false)),
      )
      .subscribe({
        next: (chosen) => {
          if (chosen) this.form.patchValue({ time: chosen });
        },
        error: (error: unknown) => this.toastService.errorUnlessAnnounced(error),
      });
  }

  protected submitForm(): void {
    if (this.meetingService.isSending() || !this.hasFittingDate()) return;
    const amended = this.existingMeeting();
    if (!amended) {
      this.send(this.draft());
      return;
    }

    // Fields are only saved together. So the meeting is read again, and what was not changed here is sent as it is now.
    // For its user, the update is under way from here on.
    const formId = this.formId();
    const current$ = this.unsent.readAnew(
      formId,
      amended,
      () => this.meetingFormService.readAgain(amended),
      this.myUserId(),
    );
    this.underWay
      .follow({ type: MeetingBookingPageActions.updateMeeting.type }, current$)
      .pipe(takeUntil(merge(this.cancelled$, this.loginEnded$)))
      .subscribe({
        next: ({ current, hasClash }) => {
          // Once it holds two texts, its user has to sort them out before the guests read them.
          if (!hasClash) this.send(this.unsent.get(formId) ?? contentOf(current, this.myUserId()), current, formId);
        },
        error: (error: unknown) => this.toastService.errorUnlessAnnounced(error, 'MEETING_ERROR_GENERIC'),
      });
  }

  /** Says so if there is no event on the chosen day: any can be typed, and an iPhone's calendar offers them all. */
  private hasFittingDate(): boolean {
    const { min, max = min } = this.dateLimits();
    // What is stored may be over, as the first meeting of a series. And once the event is, people still arrange to meet.
    const isFree = this.content().date === this.stored().date || max < min;
    return isFree || this.day()?.nativeElement.reportValidity() !== false;
  }

  private send(content: UnsentMeeting, amended?: MeetingRecord, formId: MeetingId = NEW_MEETING): void {
    const invitees = content.people.map(({ id }) => id);
    const result = prepareMeeting(content, {
      amended,
      inviteeCount: invitees.length,
      companyId: (amended?.company ?? content.company)?.id,
    });
    if ('refusal' in result) {
      this.toastService.error(result.refusal);
      return;
    }

    const { payload } = result;
    this.unsent.onSend(formId, this.unsent.get(formId) ?? content);
    if (!amended) {
      this.facade.dispatch(MeetingBookingPageActions.createMeeting({ meeting: payload, invitees }));
      return;
    }
    const stored = othersThan(this.myUserId(), amended.invited_users);
    const isSameGroup = stored.length === invitees.length && stored.every(({ id }) => invitees.includes(id));
    this.meetingService.updateMeeting({ meeting: amended, payload, invitees: isSameGroup ? undefined : invitees });
  }

  /** Shows another meeting, or the same one without the user's changes. */
  private restart(): void {
    this.cleared$.next();
    // A draft from an earlier visit may go back to where it began, with the person whom its user came to meet then.
    if (!this.existingMeeting()) this.blank.update((blank) => this.unsent.before(NEW_MEETING) ?? blank);
    this.shown = this.content();
    this.form.reset(this.shown);
    this.peopleSelect()?.reset();
    this.scroller()?.nativeElement.scrollTo({ top: 0 });
  }

  private show(): void {
    this.shown = this.content();
    const held = Object.entries(this.form.getRawValue());
    const others = held.filter(([name, value]) => !isDeepEqual(value, this.shown[name as keyof MeetingDraft]));
    if (others.length > 0) {
      const shown = Object.fromEntries(others.map(([name]) => [name, this.shown[name as keyof MeetingDraft]]));
      keepCaret(() => this.form.patchValue(shown));
    }
  }

  /** The time that the amended meeting has on that day. For somebody new to it, that may be taken. */
  private ownTimeOn(date: string): MeetingTimeRange | undefined {
    const { invited_users = [] } = this.existingMeeting() ?? {};
    const own = draftOf(this.existingMeeting());
    const isTheirs = this.selectedPeople().every(({ id }) => invited_users.some((guest) => guest.id === id));
    return own.date === date && isTheirs ? (own.time ?? undefined) : undefined;
  }

  private change(changes: Partial<UnsentMeeting>): void {
    this.unsent.set(this.formId(), { ...this.content(), ...changes }, this.stored());
    this.show();
  }

  /** Chooses whom the address names, and takes that out of it: a reload or Back must not choose them again. */
  private takeQuery(query: Params): void {
    if (Object.keys(query).length === 0) return;
    rewriteQuery(this.router, {});
    const companyId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.companyId]);
    const personId = parseWholeId(query[MEETING_BOOKING_QUERY_PARAMS.personId]);
    if (this.existingMeeting() || (companyId ?? personId) === undefined) return;

    this.unsent.turnTo({ companyId, personId });
    this.blank.set(contentOf());
    this.restart();
    if (this.selectedCompany() || this.selectedPeople().length > 0) return;

    this.isPreselecting.set(true);
    this.meetingFormService
      .getGuest({ companyId, personId })
      .pipe(
        takeUntil(this.cleared$),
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
        if (this.unsent.get(NEW_MEETING)) this.change(chosen);
        else this.blank.update((blank) => ({ ...blank, ...chosen }));
      });
  }
}

const withPeople = (people: readonly PersonInline[]) => ({ people, date: '', time: null });

const withCompany = (company: CompanyListItem | undefined) => ({
  ...withPeople([]),
  company: company ?? null,
  suggested_meeting_place: company?.location?.[0]?.location_name ?? '',
});

function enableIf(control: AbstractControl, isEnabled: boolean): void {
  if (isEnabled) control.enable({ emitEvent: false });
  else control.disable({ emitEvent: false });
}

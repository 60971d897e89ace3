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
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { ToastService } from '@core/notifications/toast.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { localDayKey, toDate } from '@core/time/local-day';
import { injectNow } from '@core/time/ticker.service';
import type { CompanyListItem } from '@features/companies/data/company.model';
import type { RondeloRoom } from '@features/video-calls/rooms/data/rondelo.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import { GrowingDirective } from '@shared/forms/growing.directive';
import { filter, finalize, map, merge, Subject, switchMap, takeUntil } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type {
  MeetingBody,
  MeetingId,
  MeetingLocation,
  MeetingPageConfig,
  MeetingRecord,
} from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingTypeEnum } from '../../data/meeting.wire';
import { othersThan } from '../../data/participants';
import { RECURRENCE_PRESETS } from '../../data/recurrence';
import { MeetingBookingFormSectionComponent } from '../../ui/booking-row/meeting-booking-form-section.component';
import { MeetingBookingRowComponent } from '../../ui/booking-row/meeting-booking-row.component';
import { MeetingsCompanySelectComponent } from '../company-select/company-select.component';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { InfoMessageComponent } from '../info-message/info-message.component';
import {
  draftOf,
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
import { NEW_MEETING, UnsentMeetingsService } from '../unsent-meetings.service';

/** Invites people or a company's representatives to a meeting, or amends a meeting, a series or an occurrence. */
@Component({
  selector: 'pv-meeting-form',
  imports: [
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
  ],
  templateUrl: './meeting-form.component.html',
  styleUrl: './meeting-form.component.scss',
})
export class MeetingFormComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly meetingFormService = inject(MeetingFormService);
  private readonly meetingService = inject(MeetingService);
  private readonly router = inject(Router);
  private readonly toastService = inject(ToastService);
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
  private readonly peopleSelect = viewChild(MeetingsPaginatedPeopleSelectComponent);

  protected readonly subjectLength = SUBJECT_LENGTH;
  protected readonly recurrenceOptions = RECURRENCE_PRESETS;
  protected readonly form = createMeetingFields();
  protected readonly selectedPeople = signal<readonly PersonInline[]>([]);
  protected readonly selectedCompany = signal<CompanyListItem | undefined>(undefined);
  protected readonly isPreselecting = signal(false);
  protected readonly isChoosingTime = signal(false);
  protected readonly isSending = toSignal(this.facade.getIsSending(), { requireSync: true });

  /** Set by the switch, or by the address that opened the page. Until then the event's rules decide. */
  private readonly wantsCompanyForm = signal<boolean | undefined>(undefined);
  private readonly cleared$ = new Subject<void>();
  private readonly formId = computed<MeetingId>(() => this.existingMeeting()?.id ?? NEW_MEETING);
  /** What the fields held when the form was opened or cleared. */
  private opened = draftOf();

  private readonly values = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: draftOf(),
  });

  /** The event's rules are laid over the fields and never written into them, so their late arrival wipes nothing. */
  protected readonly draft = computed<MeetingDraft>(() => {
    const { meeting_type } = this.meetingConfig();
    const isImposed = !this.existingMeeting() && meeting_type && meeting_type !== MeetingTypeEnum.Both;
    return isImposed ? { ...this.values(), meeting_type } : this.values();
  });

  protected readonly formHeading = computed(() => headingOf(this.existingMeeting()));
  protected readonly companyId = computed(() => (this.existingMeeting()?.company ?? this.selectedCompany())?.id);
  protected readonly hasDate = computed(() => isCalendarDate(this.values().date));

  protected readonly isCompanyForm = computed(() => {
    const { delegate_to_delegate, delegate_to_exhibitor } = this.meetingConfig();
    return !this.existingMeeting() && (this.wantsCompanyForm() ?? (!!delegate_to_exhibitor && !delegate_to_delegate));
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
    // A fresher copy of the same meeting is no reason to drop what was typed.
    effect((onCleanup) => {
      const formId = this.formId();
      untracked(() => this.open(formId));
      onCleanup(() => this.keepUnsent(formId));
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
      enableIf(last_spawn_date, ownsRecurrence && !!this.values().recurrence_pattern);
    });

    this.form.controls.recurrence_pattern.valueChanges
      .pipe(
        filter((pattern) => !pattern),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.form.controls.last_spawn_date.reset());

    // A slow answer may belong to a meeting that the user has since moved on from.
    this.unsent.arrived$
      .pipe(
        filter((formId) => formId === this.formId()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.clearForm();
        this.meetingSaved.emit();
      });
  }

  /** For whoever asks for the form, which may be open already and scrolled away. */
  takeCaret(): void {
    this.scroller()?.nativeElement.scrollTo({ top: 0 });
    this.subject()?.nativeElement.focus({ preventScroll: true });
  }

  protected leave(): void {
    this.clearForm();
    this.goToMyMeetings.emit();
  }

  protected clearForm(): void {
    this.unsent.onClear(this.formId());
    this.reset();
  }

  protected switchForm(): void {
    this.wantsCompanyForm.set(!this.isCompanyForm());
    this.clearForm();
  }

  protected onChangePerson(people: readonly PersonInline[]): void {
    this.selectedPeople.set(people);
    // The time was chosen from other people's availability.
    if (!this.existingMeeting()) this.form.patchValue({ date: '', time: null });
  }

  protected onChangeCompany(company: CompanyListItem | undefined): void {
    this.selectedCompany.set(company);
    this.onChangePerson([]);
    this.form.patchValue({ suggested_meeting_place: company?.location[0]?.location_name ?? '' });
  }

  protected selectTime(): void {
    const [people, { date, time }] = [this.selectedPeople(), this.values()];
    if (people.length === 0) this.toastService.error('MEETING_ERROR_NO_PERSON_SELECTED');
    if (people.length === 0 || this.isChoosingTime()) return;

    this.isChoosingTime.set(true);
    this.meetingFormService
      .getAvailability(people, date)
      .pipe(
        switchMap((availability) =>
          this.meetingFormService.openTimePickerDialog({
            people,
            availability,
            selectedDate: date,
            previouslySelected: time ?? undefined,
            meetingId: this.existingMeeting()?.id,
          }),
        ),
        // Slots that arrive for another day than the form's are of no use.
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
    if (this.isSending()) return;
    const amended = this.existingMeeting();
    const invitees = this.selectedPeople().map(({ id }) => id);
    const result = prepareMeeting(this.draft(), {
      amended,
      inviteeCount: invitees.length,
      companyId: this.companyId(),
    });
    if ('refusal' in result) this.toastService.error(result.refusal);
    else this.send(result.payload, invitees, amended);
  }

  private reset(): void {
    this.cleared$.next();
    this.opened = draftOf(this.existingMeeting());
    this.form.reset(this.opened);
    this.selectedPeople.set(this.storedInvitees());
    this.selectedCompany.set(undefined);
    this.peopleSelect()?.reset();
    this.scroller()?.nativeElement.scrollTo({ top: 0 });
  }

  private open(formId: MeetingId): void {
    this.reset();
    const unsent = this.unsent.take(formId);
    if (!unsent) return;
    this.form.patchValue(unsent.fields);
    this.form.markAsDirty();
    this.selectedPeople.set(unsent.people);
    this.selectedCompany.set(unsent.company);
    this.wantsCompanyForm.set(unsent.wantsCompanyForm);
  }

  private keepUnsent(formId: MeetingId): void {
    if (this.form.pristine) return;
    const fields = Object.entries(this.form.getRawValue()).filter(
      ([name, value]) => !isDeepEqual(value, this.opened[name as keyof MeetingDraft]),
    );
    this.unsent.keep(formId, {
      fields: Object.fromEntries(fields),
      people: this.selectedPeople(),
      company: this.selectedCompany(),
      wantsCompanyForm: this.wantsCompanyForm(),
    });
  }

  private send(payload: MeetingBody, invitees: number[], amended: MeetingRecord | undefined): void {
    this.unsent.onSend(this.formId());
    if (!amended) {
      this.facade.dispatch(MeetingBookingPageActions.createMeeting({ meeting: payload, invitees }));
      return;
    }

    const stored = this.storedInvitees();
    const isSameGroup = stored.length === invitees.length && stored.every(({ id }) => invitees.includes(id));
    this.meetingService.updateMeeting({ meeting: amended, payload, invitees: isSameGroup ? undefined : invitees });
  }

  private storedInvitees(): PersonInline[] {
    return othersThan(this.myUserId(), this.existingMeeting()?.invited_users ?? []);
  }

  /** The address says whom to meet only once: it is stripped, so that a reload or Back does not choose them again. */
  private takeQuery(query: Params): void {
    if (Object.keys(query).length === 0) return;
    rewriteQuery(this.router, {});
    if (this.existingMeeting()) return;

    this.isPreselecting.set(true);
    this.meetingFormService
      .getInitialSelection(query)
      .pipe(
        takeUntil(this.cleared$),
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.isPreselecting.set(false)),
      )
      .subscribe(({ company, person }) => {
        if (!company && !person) return;
        this.wantsCompanyForm.set(company ? true : undefined);
        if (company !== this.selectedCompany()) this.onChangeCompany(company);
        if (person && person.id !== this.myUserId()) this.onChangePerson([person]);
      });
  }
}

function enableIf(control: AbstractControl, isEnabled: boolean): void {
  if (isEnabled) control.enable({ emitEvent: false });
  else control.disable({ emitEvent: false });
}

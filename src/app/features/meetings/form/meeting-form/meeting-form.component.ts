import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreFacadeService } from '@core/app/app-core/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import type { PersonInline } from '@core/people/person-inline.model';
import { localDayKey, toDate } from '@core/util/time/local-day';
import { injectNow } from '@core/util/time/ticker.service';
import type { RondeloRoom } from '@features/video-calls/rooms/data/rondelo.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { filter, finalize, merge, Subject, switchMap, takeUntil } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type {
  AvailabilitySlot,
  MeetingId,
  MeetingLocation,
  MeetingPageConfig,
  MeetingRecord,
  MeetingTimeRange,
} from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingTypeEnum } from '../../data/meeting.wire';
import { othersThan } from '../../data/participants';
import { RECURRENCE_PRESETS } from '../../data/recurrence';
import { MeetingBookingFormSectionComponent } from '../../ui/booking-row/meeting-booking-form-section.component';
import { MeetingBookingRowComponent } from '../../ui/booking-row/meeting-booking-row.component';
import { MeetingsCompanySelectComponent } from '../company-select/company-select.component';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { InfoMessageComponent } from '../info-message.component';
import {
  draftOf,
  endOn,
  headingOf,
  inheritsRecurrence,
  isCalendarDate,
  prepareMeeting,
  SUBJECT_LENGTH,
} from '../meeting-draft';
import { MeetingFormService } from '../meeting-form.service';
import { MeetingsPaginatedPeopleSelectComponent } from '../people-select/people-select.component';
import { MeetingPlaceFieldsComponent } from '../place-fields/place-fields.component';
import { isTaken } from '../range-selection';
import { contentOf, NEW_MEETING, UnsentMeetingsService, type UnsentMeeting } from '../unsent-meetings.service';
import { MeetingFormContent } from './meeting-form-content';

/** Invites people or a company's representatives to a meeting, or amends a meeting, a series or an occurrence. */
@Component({
  selector: 'pv-meeting-form',
  imports: [
    BusyDirective,
    FieldButtonComponent,
    FormFieldErrorsComponent,
    AutosizeDirective,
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
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toastService = inject(ToastService);
  private readonly pendingActions = inject(PendingActions);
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
  protected readonly content = new MeetingFormContent(this.existingMeeting, this.myUserId);
  protected readonly isChoosingTime = signal(false);
  private readonly cancelled$ = new Subject<void>();

  /** Of an amendment, which may have been left long ago, and would go out with the next one. */
  protected readonly hasUnsentChanges = computed(
    () => !!this.existingMeeting() && this.content.isChanged() && !this.meetingService.isSending(),
  );

  protected readonly formHeading = computed(() => headingOf(this.existingMeeting()));
  protected readonly companyId = computed(
    () => (this.existingMeeting()?.company ?? this.content.current().company)?.id,
  );
  protected readonly hasDate = computed(() => isCalendarDate(this.content.current().date));

  protected readonly isCompanyForm = computed(() => {
    const { delegate_to_delegate, delegate_to_exhibitor } = this.meetingConfig();
    const { wantsCompanyForm } = this.content.current();
    return !this.existingMeeting() && (wantsCompanyForm ?? (!!delegate_to_exhibitor && !delegate_to_delegate));
  });

  protected readonly canSwitch = computed(() => {
    const { delegate_to_delegate, delegate_to_exhibitor } = this.meetingConfig();
    return !this.existingMeeting() && delegate_to_delegate && delegate_to_exhibitor;
  });

  protected readonly showsPeople = computed(() => {
    const { company, people } = this.content.current();
    return !this.isCompanyForm() || !!company || people.length > 0;
  });

  /**
   * The event's rules can impose the type of a new meeting. They may load late, so the type is not written into the
   * fields, where it would replace the user's choice.
   */
  protected readonly meetingType = computed(() => {
    const { meeting_type } = this.meetingConfig();
    const isImposed = !this.existingMeeting() && meeting_type && meeting_type !== MeetingTypeEnum.Both;
    return isImposed ? meeting_type : this.content.current().meeting_type;
  });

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
      const { date, recurrence_pattern, last_spawn_date } = this.content.fields.controls;
      const content = this.content.current();
      const ownsRecurrence = !inheritsRecurrence(this.existingMeeting());
      enableIf(date, content.people.length > 0);
      enableIf(recurrence_pattern, ownsRecurrence && this.hasDate());
      enableIf(last_spawn_date, ownsRecurrence && !!content.recurrence_pattern);
    });

    this.content.restarted$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.peopleSelect()?.reset();
      this.scroller()?.nativeElement.scrollTo({ top: 0 });
    });

    // Empties the form once its meeting is sent, unless the user has opened another meeting or typed on meanwhile.
    this.unsent.arrived$
      .pipe(
        filter((formId) => formId === this.content.formId() && !this.content.isChanged()),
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
    this.content.clear();
  }

  protected switchForm(): void {
    this.cancelled$.next();
    this.content.switchForm(!this.isCompanyForm());
  }

  protected selectTime(): void {
    const { people, date } = this.content.current();
    if (people.length === 0) this.toastService.error('MEETING_ERROR_NO_PERSON_SELECTED');
    if (people.length === 0 || this.isChoosingTime() || !this.hasFittingDate()) return;

    this.isChoosingTime.set(true);
    this.meetingFormService
      .getAvailability(people, date)
      .pipe(
        switchMap((availability) => this.openTimePicker(people, date, availability)),
        // Once the date is changed, the free times of the earlier one are of no use.
        takeUntil(merge(this.content.restarted$, this.content.fields.controls.date.valueChanges)),
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.isChoosingTime.set(false)),
      )
      .subscribe({
        next: (chosen) => {
          if (chosen) this.content.fields.patchValue({ time: chosen });
        },
        error: (error: unknown) => this.toastService.errorUnlessAnnounced(error),
      });
  }

  /** Says so if there is no event on the chosen day: any can be typed, and an iPhone's calendar offers them all. */
  private hasFittingDate(): boolean {
    const { min, max = min } = this.dateLimits();
    // What is stored may be over, as the first meeting of a series. And once the event is, people still arrange to meet.
    const isFree = this.content.current().date === this.content.initial().date || max < min;
    return isFree || this.day()?.nativeElement.reportValidity() !== false;
  }

  /** Clears the time first if it can't be chosen any more. */
  private openTimePicker(people: readonly PersonInline[], date: string, availability: readonly AvailabilitySlot[]) {
    const existingTime = this.existingTimeOn(date);
    const meetingId = this.existingMeeting()?.id;
    const { time } = this.content.current();
    if (time) {
      // The time was chosen for another day, and is over on this one.
      const isOver = date !== this.content.initial().date && Date.parse(endOn(date, time)) <= Date.now();
      // Only a group can be invited while somebody is busy.
      const isBusy =
        people.length === 1 && isTaken(time, { date, slots: availability, previous: existingTime, meetingId });
      if (isOver || isBusy) this.content.fields.patchValue({ time: null });
    }
    return this.meetingFormService.openTimePickerDialog({
      people,
      availability,
      selectedDate: date,
      previouslySelected: this.content.current().time ?? undefined,
      existingTime,
      meetingId,
    });
  }

  /** The time that the amended meeting has on that day. For somebody new to it, that may be taken. */
  private existingTimeOn(date: string): MeetingTimeRange | undefined {
    const { invited_users = [] } = this.existingMeeting() ?? {};
    const own = draftOf(this.existingMeeting());
    const isTheirs = this.content.current().people.every(({ id }) => invited_users.some((guest) => guest.id === id));
    return own.date === date && isTheirs ? (own.time ?? undefined) : undefined;
  }

  protected submitForm(): void {
    if (this.meetingService.isSending() || !this.hasFittingDate()) return;
    const amended = this.existingMeeting();
    if (amended) this.sendAmended(amended);
    else this.send({ ...this.content.current(), meeting_type: this.meetingType() });
  }

  /**
   * Reloads the meeting first, because a request contains all fields. Those that the user has not changed are sent as they
   * are now. The reload already counts as a pending update.
   */
  private sendAmended(amended: MeetingRecord): void {
    const formId = this.content.formId();
    const current$ = this.unsent.readAnew(
      formId,
      amended,
      () => this.meetingFormService.readAgain(amended),
      this.myUserId(),
    );
    this.pendingActions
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
}

function enableIf(control: AbstractControl, isEnabled: boolean): void {
  if (isEnabled) control.enable({ emitEvent: false });
  else control.disable({ emitEvent: false });
}

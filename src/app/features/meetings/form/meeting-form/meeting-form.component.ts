import { Component, computed, effect, inject, input, output, viewChild, type ElementRef } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type AbstractControl } from '@angular/forms';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { localDayKey, toDate } from '@core/util/time/local-day';
import { injectNow } from '@core/util/time/ticker.service';
import type { RondeloRoom } from '@features/video-calls/rooms/data/rondelo.model';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { UnsavedChangesComponent } from '@shared/forms/unsaved-changes.component';
import { filter, merge, Subject, takeUntil } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type { MeetingId, MeetingLocation, MeetingPageConfig, MeetingRecord } from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingTypeEnum } from '../../data/meeting.wire';
import { inviteesExcept } from '../../data/participants';
import { RECURRENCE_PRESETS } from '../../data/recurrence';
import { MeetingBookingFormSectionComponent } from '../../ui/booking-row/meeting-booking-form-section.component';
import { MeetingBookingRowComponent } from '../../ui/booking-row/meeting-booking-row.component';
import { MeetingsCompanySelectComponent } from '../company-select/company-select.component';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { InfoMessageComponent } from '../info-message.component';
import {
  headingOf,
  inheritsRecurrence,
  isCalendarDate,
  createMeetingBody,
  MAX_SUBJECT_LENGTH,
} from '../meeting-field-values';
import {
  formValuesOf,
  NEW_MEETING_DRAFT_ID,
  MeetingFormDrafts,
  type MeetingFormValues,
} from '../meeting-form-drafts.service';
import { MeetingFormService } from '../meeting-form.service';
import { MeetingsPaginatedPeopleSelectComponent } from '../people-select/people-select.component';
import { MeetingPlaceFieldsComponent } from '../place-fields/place-fields.component';
import { MeetingFormContent } from './meeting-form-content';
import { MeetingTimeSelection } from './meeting-time-selection';

/**
 * Invites people or a company's representatives to a meeting, or amends a meeting, a series or an occurrence.
 * `MeetingFormContent` holds the user's input, and `MeetingTimeSelection` selects the time. This component sends the
 * meeting.
 */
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
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly meetingFormService = inject(MeetingFormService);
  protected readonly meetingService = inject(MeetingService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly toastService = inject(ToastService);
  private readonly pendingActions = inject(PendingActions);
  private readonly drafts = inject(MeetingFormDrafts);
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
  private readonly dateInput = viewChild<ElementRef<HTMLInputElement>>('dateInput');
  private readonly peopleSelect = viewChild(MeetingsPaginatedPeopleSelectComponent);

  protected readonly subjectLength = MAX_SUBJECT_LENGTH;
  protected readonly recurrenceOptions = RECURRENCE_PRESETS;
  protected readonly content = new MeetingFormContent(this.existingMeeting, this.myUserId);
  protected readonly timeSelection = new MeetingTimeSelection(this.content, this.existingMeeting);
  private readonly cancelled$ = new Subject<void>();

  /**
   * Whether to show that an existing meeting has unsent changes. They may be from an earlier visit, and would be sent
   * with the user's next changes.
   */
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
   * The type that the event's settings impose on a new meeting, or else the user's choice. An imposed type isn't
   * written into the fields, because the settings may load late, and the type would then replace the user's choice.
   */
  protected readonly meetingType = computed(() => {
    const { meeting_type } = this.meetingConfig();
    const isImposed = !this.existingMeeting() && meeting_type && meeting_type !== MeetingTypeEnum.Both;
    return isImposed ? meeting_type : this.content.current().meeting_type;
  });

  /** Includes the existing meeting's own room, even if it is no longer offered. */
  protected readonly rooms = computed(() => {
    const areAllowed = this.settings()?.tavrix_enabled && this.meetingConfig().vavur_idizovis_allowed;
    const offered = areAllowed ? (this.vavurIdizovis() ?? []) : [];
    const ownRoom = this.existingMeeting()?.rondelo_room;
    return ownRoom && !offered.some(({ id }) => id === ownRoom.id) ? [...offered, ownRoom] : offered;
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

    // Clears the form after its meeting is saved, unless the user has since opened another meeting or made changes.
    this.drafts.saved$
      .pipe(
        filter((draftId) => draftId === this.content.draftId() && !this.content.isChanged()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.clearForm();
        this.meetingSaved.emit();
      });
  }

  /** Scrolls to the first field and focuses it. The form may be open already, and scrolled down. */
  focusFirstField(): void {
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
    const hasPeople = this.content.current().people.length > 0;
    if (!hasPeople) this.toastService.error('MEETING_ERROR_NO_PERSON_SELECTED');
    if (hasPeople && !this.timeSelection.isActive() && this.checkDate()) this.timeSelection.start();
  }

  /**
   * Whether the selected date is allowed. If not, shows the browser's error message. The input's limits alone aren't
   * enough: users can type any date, and an iPhone's date picker offers all dates.
   */
  private checkDate(): boolean {
    const { min, max = min } = this.dateLimits();
    // An unchanged date may be in the past, as for the first meeting of a series. After the event, any date is allowed,
    // because people still arrange meetings.
    const isAnyDateAllowed = this.content.current().date === this.content.initial().date || max < min;
    return isAnyDateAllowed || this.dateInput()?.nativeElement.reportValidity() !== false;
  }

  protected submitForm(): void {
    if (this.meetingService.isSending() || !this.checkDate()) return;
    const amended = this.existingMeeting();
    if (amended) this.sendAmended(amended);
    else this.send({ ...this.content.current(), meeting_type: this.meetingType() });
  }

  /**
   * Reloads the meeting first, because the request contains all fields, and others may have changed some. `isSending`
   * is already `true` during the reload.
   */
  private sendAmended(amended: MeetingRecord): void {
    const draftId = this.content.draftId();
    const current$ = this.drafts.readAndRebase(
      draftId,
      amended,
      () => this.meetingFormService.reloadMeeting(amended),
      this.myUserId(),
    );
    this.pendingActions
      .track({ type: MeetingBookingPageActions.updateMeeting.type }, current$)
      .pipe(takeUntil(merge(this.cancelled$, this.loginEnded$)))
      .subscribe({
        next: ({ current, hasClash }) => {
          // After a conflict, a field contains both versions. The user must edit that field before the meeting is sent.
          if (!hasClash)
            this.send(this.drafts.get(draftId) ?? formValuesOf(current, this.myUserId()), current, draftId);
        },
        error: (error: unknown) => this.toastService.errorUnlessShown(error, 'MEETING_ERROR_GENERIC'),
      });
  }

  private send(content: MeetingFormValues, amended?: MeetingRecord, draftId: MeetingId = NEW_MEETING_DRAFT_ID): void {
    const invitees = content.people.map(({ id }) => id);
    const result = createMeetingBody(content, {
      amended,
      inviteeCount: invitees.length,
      companyId: (amended?.company ?? content.company)?.id,
    });
    if ('errorKey' in result) {
      this.toastService.error(result.errorKey);
      return;
    }

    const { payload } = result;
    this.drafts.onSend(draftId, this.drafts.get(draftId) ?? content);
    if (!amended) {
      this.facade.dispatch(MeetingBookingPageActions.createMeeting({ meeting: payload, invitees }));
      return;
    }
    const previous = inviteesExcept(this.myUserId(), amended.invited_users);
    const isUnchanged = previous.length === invitees.length && previous.every(({ id }) => invitees.includes(id));
    this.meetingService.updateMeeting({ meeting: amended, payload, invitees: isUnchanged ? undefined : invitees });
  }
}

function enableIf(control: AbstractControl, isEnabled: boolean): void {
  if (isEnabled) control.enable({ emitEvent: false });
  else control.disable({ emitEvent: false });
}

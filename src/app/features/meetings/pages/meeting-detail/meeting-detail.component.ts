import { Component, computed, DestroyRef, inject, input, linkedSignal, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { injectNow } from '@core/util/time/ticker.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { AutosizeDirective } from '@shared/forms/autosize.directive';
import { LiveValueDirective } from '@shared/forms/live-value.directive';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import { SplitAroundPipe } from '@shared/pipes/split-around.pipe';
import { debounce, filter, race, skip, Subject, timer } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import { meetingClock } from '../../data/meeting-clock';
import { MeetingNotesService } from '../../data/meeting-notes.service';
import type { MeetingCategory, MeetingRecord, UserMeetingBody } from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingCategoryEnum } from '../../data/meeting.wire';
import { counterpartOf } from '../../data/participants';
import { meetingRefOf, isRecurring, meetingKey } from '../../data/recurrence';
import { MeetingAvatarGroupComponent } from '../../ui/avatar-group/meeting-avatar-group.component';
import { MeetingBookingFormSectionComponent } from '../../ui/booking-row/meeting-booking-form-section.component';
import { MeetingBookingRowComponent } from '../../ui/booking-row/meeting-booking-row.component';
import { ListPopoverService } from '../../ui/list-popover/list-popover.service';
import { MeetingTagPickerComponent } from '../../ui/meeting-tag-picker.component';
import { EllipsisPipe } from '../../ui/pipes/ellipsis.pipe';
import { MeetingPlacePipe, MeetingRecurrencePipe, MeetingTimesPipe } from '../../ui/pipes/meeting-text.pipes';

const SAVE_DELAY_MS = 1000;

/** A meeting's details and countdown, and the viewer's notes and tags, which are saved automatically. */
@Component({
  selector: 'pv-meeting-detail',
  imports: [
    AutosizeDirective,
    BusyDirective,
    EllipsisPipe,
    IonButton,
    LiveValueDirective,
    MeetingAvatarGroupComponent,
    MeetingBookingFormSectionComponent,
    MeetingBookingRowComponent,
    MeetingPlacePipe,
    MeetingRecurrencePipe,
    MeetingTagPickerComponent,
    MeetingTimesPipe,
    PersonIconComponent,
    PersonNameComponent,
    SplitAroundPipe,
    TranslatePipe,
  ],
  templateUrl: './meeting-detail.component.html',
  styleUrl: './meeting-detail.component.scss',
})
export class MeetingDetailComponent {
  private readonly facade = inject(MeetingBookingFacadeService);
  protected readonly meetingService = inject(MeetingService);
  private readonly notes = inject(MeetingNotesService);
  private readonly isSameLogin = inject(CurrentLoginService).createUnchangedCheck();
  protected readonly now = injectNow(1000);
  private readonly edits$ = new Subject<{ meeting: MeetingRecord; payload: UserMeetingBody }>();
  protected readonly listPopover = inject(ListPopoverService);

  readonly meeting = input.required<MeetingRecord>();
  readonly viewingAs = input<number>();
  readonly closeView = output();

  protected readonly maxVisibleAvatars = 8;
  protected readonly availableTags = toSignal(this.facade.getAvailableTags(), { requireSync: true });
  protected readonly clock = computed(() => meetingClock(this.meeting(), this.now()));
  protected readonly person = computed(() => counterpartOf(this.meeting(), this.viewingAs()));
  protected readonly isRecurring = computed(() => isRecurring(this.meeting()));

  /** Identifies the meeting. Unlike the record, the key stays the same when the meeting is edited. */
  private readonly key = computed(() => meetingKey(meetingRefOf(this.meeting())));
  private readonly otherMeeting$ = toObservable(this.key).pipe(skip(1));

  protected readonly draft = computed(() => this.notes.get(this.meeting()));
  /**
   * The text in the notes field. Keeps a trailing space that saving trims, because the user may be about to type the
   * next word.
   */
  protected readonly text = linkedSignal<string, string>({
    source: () => this.draft().notes,
    computation: (notes, previous) => (previous?.value.trim() === notes.trim() ? previous.value : notes),
  });

  constructor() {
    this.edits$
      .pipe(
        debounce(() => race(timer(SAVE_DELAY_MS), this.otherMeeting$)),
        filter(this.isSameLogin),
      )
      .subscribe((edit) => this.meetingService.updateUserMeeting({ ...edit, status: categoryOf(edit.meeting) }));
    // On closing, sends unsaved changes, even if an earlier attempt has failed. `complete` skips the debounce delay.
    inject(DestroyRef).onDestroy(() => {
      if (this.notes.isUnsaved(this.meeting())) this.edits$.next({ meeting: this.meeting(), payload: this.draft() });
      this.edits$.complete();
    });
  }

  protected edit(changes: Partial<UserMeetingBody>): void {
    this.notes.edit(this.meeting(), changes);
    this.edits$.next({ meeting: this.meeting(), payload: this.draft() });
  }

  protected cancelMeeting(): void {
    this.meetingService.cancelMeeting(this.meeting(), categoryOf(this.meeting()));
  }

  protected joinMeeting(): void {
    this.facade.dispatch(MeetingBookingPageActions.joinMeeting({ meeting: this.meeting() }));
  }
}

function categoryOf(meeting: MeetingRecord): MeetingCategory {
  return meetingClock(meeting, Date.now()).status === 'ended'
    ? MeetingCategoryEnum.Completed
    : MeetingCategoryEnum.Upcoming;
}
